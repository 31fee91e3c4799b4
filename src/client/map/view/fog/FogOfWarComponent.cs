using System.Collections;

namespace Trelm.Map;

/// <summary>What is uncovered of a map.</summary>
public sealed class FogOfWarComponent
{
    /// <summary>It belongs to a map.</summary>
    public bool isValid;

    /// <summary>The map's first node in the world, and its size in nodes.</summary>
    public Int2 pivot, size;

    /// <summary>A bit for each node, row by row, set where it is uncovered.</summary>
    public BitArray? data;

    /// <summary>Everything counts as uncovered.</summary>
    public bool isFullyVisible;

    int mapId;

    /// <summary>Binds it to a place of a map. What was uncovered of another one is forgotten.</summary>
    internal void Bind(SectorManagerInstance map, bool isVisible)
    {
        if ((mapId, size) != (map.id, map.mapInfo.nodePerMap)) data = null;
        (isFullyVisible, isValid, mapId, pivot, size) = (isVisible, true, map.id, map.virtualNodePivot, map.mapInfo.nodePerMap);
    }

    internal void Unbind() => (isValid, isFullyVisible, data) = (false, false, null);
}
