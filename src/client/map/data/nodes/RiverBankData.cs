namespace Trelm.Map;

/// <summary>A piece of river bank, turned by steps of 60 degrees.</summary>
public sealed class RiverBankData
{
    public RiverBank? bank;
    public int angle;
}
