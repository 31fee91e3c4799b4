namespace Trelm.Map;

/// <summary>A piece of river bank on a node, with its rotation in steps of 60 degrees.</summary>
public sealed class RiverBankData
{
    public RiverBank? bank;
    public int angle;
}
