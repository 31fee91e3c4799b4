namespace Trelm.Map;

/// <summary>A building or a box that waits in the fog.</summary>
[Exposed]
public sealed class AreaFogPoint
{
    public ushort id;

    /// <summary>Its node.</summary>
    public short x, y;

    /// <summary>The scripts know what it means.</summary>
    public int data;

    public Int2 center => new(x, y);
}
