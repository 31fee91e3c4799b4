namespace Trelm.Map;

/// <summary>A city of the global map and its level.</summary>
public sealed class City
{
    public int idx, level;
}
