namespace Trelm.Map;

// What the map's villages and the marks of its makers say about nodes of the world.
public sealed partial class SectorManagerInstance
{
    /// <summary>Which village, from 0, has a node; -1 for none.</summary>
    public int GetAreaIdx(int ix, int iy) => collectionInst?.GetAreaIdx(ix - virtualNodePivot.X, iy - virtualNodePivot.Y) ?? -1;

    /// <summary>The village that has a node.</summary>
    public AreaInstance? GetArea(int ix, int iy) => collectionInst?.GetAreaFromNode(ix - virtualNodePivot.X, iy - virtualNodePivot.Y);

    /// <summary>The number of the middle of the village that has a node; 0 for none.</summary>
    public uint GetAreaCenterIndex(int ix, int iy)
    {
        if (GetArea(ix, iy) is not { } village) return 0;
        var (x, y) = village.area.center + virtualNodePivot;
        return world.GetNodeIndex(x, y);
    }

    /// <summary>The middle of the village that has a node; (0, 0) for none.</summary>
    public Int2 GetAreaCenterCoord(int ix, int iy) => GetArea(ix, iy) is { } village ? village.area.center + virtualNodePivot : default;

    /// <summary>Whether a village, from 0, has one of the map's tags.</summary>
    public bool IsWithinAreaTag(int areaID, int areaTagID) =>
        collectionInst?.collection is { areaTags: { } tags } villages && (uint)areaID < (uint)villages.areas.Count
        && (uint)areaTagID < (uint)tags.Count && areaID < tags[areaTagID].Count && tags[areaTagID][areaID];

    /// <summary>Fills the list with the villages in view, given by nodes of the map.</summary>
    public void UpdateArea(List<AreaInstance> refAreas, Int2 viewMin, Int2 viewMax)
    {
        foreach (var village in refAreas) village.isVisible = false;
        refAreas.Clear();
        collectionInst?.Update(refAreas, viewMin, viewMax);
    }

    /// <summary>Fills the list with the buildings of the fog between two points of the ground.</summary>
    public void GetFogBuildings(List<AreaFogPoint> refPoints, Vector2 min, Vector2 max) => GetFogPoints(collectionInst?.collection.fogBuildings, refPoints, min, max);

    /// <summary>Fills the list with the boxes of the fog between two points of the ground.</summary>
    public void GetFogBoxes(List<AreaFogPoint> refPoints, Vector2 min, Vector2 max) => GetFogPoints(collectionInst?.collection.fogBoxes, refPoints, min, max);

    void GetFogPoints(List<AreaFogPoint>? points, List<AreaFogPoint> found, Vector2 min, Vector2 max) =>
        AreaCollection.GetFogPointsIn(GetNodeCoord(min.X, min.Y), GetNodeCoord(max.X, max.Y), points, found);
}
