namespace Trelm.Map;

/// <summary>A village as the map has it. So far its middle.</summary>
public sealed class Area
{
    /// <summary>A node of the village's own map.</summary>
    public Int2 center;
}
