namespace Trelm.Map;

/// <summary>Keeps a map's nodes: sectors come from files, tiles of them are unpacked while they are needed.</summary>
public class SectorManagerT<T> : SectorManager where T : struct, INode<T>
{
    public SectorManagerT(MapInfo? mInfo) => mapInfo = mInfo;

    /// <summary>An invalid node where none is loaded.</summary>
    public T GetNode(int x, int y) => T.Invalid;

    /// <inheritdoc cref="GetNode(int, int)"/>
    public T GetNode(int idx) => T.Invalid;

    /// <summary>Writes a node back; where none is loaded, nothing happens.</summary>
    /// <param name="markDirty">The sector's file must be written anew.</param>
    public void SetNode(int x, int y, in T val, bool markDirty) { }

    /// <inheritdoc cref="SetNode(int, int, in T, bool)"/>
    public void SetNode(int idx, in T val, bool markDirty) { }

    /// <summary>Visits the valid nodes that are in memory, in a rectangle with both corners, tile by tile.</summary>
    public void TraveNodeInRange(Int2 viewMin, Int2 viewMax, NodeVisitor<T> traveler) { }
}
