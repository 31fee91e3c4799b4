using System.Collections;

namespace Trelm.Map;

/// <summary>The state of the fog of war on one map: which nodes the player has uncovered.</summary>
public sealed class FogOfWarComponent
{
    /// <summary>True while this object belongs to a map.</summary>
    public bool isValid;

    /// <summary>First node of the map, in the grid of the world.</summary>
    public Int2 pivot;

    /// <summary>Size of the map in nodes.</summary>
    public Int2 size;

    /// <summary>One bit for each node, row by row, which is set when the node is uncovered.</summary>
    public BitArray? data;

    /// <summary>True when the whole map counts as uncovered, whatever <see cref="data"/> contains.</summary>
    public bool isFullyVisible;

    /// <summary>Id of the map to which the state belongs.</summary>
    int mapId;

    /// <summary>
    /// Uses this fog for a map at its current position. If the fog belonged to another map before, its uncovered nodes are forgotten.
    /// </summary>
    /// <param name="isVisible">True if the whole map counts as uncovered.</param>
    internal void Bind(SectorManagerInstance map, bool isVisible)
    {
        var isSameMap = mapId == map.id && size == map.mapInfo.nodePerMap;
        if (!isSameMap) data = null;
        isFullyVisible = isVisible;
        isValid = true;
        mapId = map.id;
        pivot = map.virtualNodePivot;
        size = map.mapInfo.nodePerMap;
    }

    /// <summary>
    /// Separates the state from its map, and discards the record of uncovered nodes. This happens after each run of the game.
    /// </summary>
    internal void Unbind()
    {
        isValid = false;
        isFullyVisible = false;
        data = null;
    }
}
