namespace Trelm.Map;

// Queries about the villages of the map, and about objects that are hidden in the fog of war. A node is given by its column and row in the
// grid of the world, which all maps share. Only where a summary says "node of the map", they are counted from the corner of this map.
public sealed partial class SectorManagerInstance
{
    /// <summary>Returns the index of the village that a node of the world belongs to, or -1 for none.</summary>
    public int GetAreaIdx(int ix, int iy) => collectionInst?.GetAreaIdx(ix - virtualNodePivot.X, iy - virtualNodePivot.Y) ?? -1;

    /// <summary>Returns the village that a node belongs to, or null for none.</summary>
    public AreaInstance? GetArea(int ix, int iy) => collectionInst?.GetAreaFromNode(ix - virtualNodePivot.X, iy - virtualNodePivot.Y);

    /// <summary>Returns the index of the central node of the village that a node belongs to, or 0 for none.</summary>
    public uint GetAreaCenterIndex(int ix, int iy)
    {
        if (GetArea(ix, iy) is not { } village) return 0;
        var (x, y) = village.area.center + virtualNodePivot;
        return world.GetNodeIndex(x, y);
    }

    /// <summary>Returns the central node of the village that a node belongs to, or (0, 0) for none.</summary>
    public Int2 GetAreaCenterCoord(int ix, int iy) => GetArea(ix, iy) is { } village ? village.area.center + virtualNodePivot : default;

    /// <summary>Returns true when a village has a tag. Both are given by their index in the map.</summary>
    public bool IsWithinAreaTag(int areaID, int areaTagID)
    {
        if (collectionInst?.collection is not { areaTags: { } areaTags } villages) return false;
        var isKnownVillage = (uint)areaID < (uint)villages.areas.Count;
        var isKnownTag = (uint)areaTagID < (uint)areaTags.Count;
        if (!isKnownVillage || !isKnownTag) return false;
        // For each tag, there is a list that tells for each village whether it has the tag.
        var hasTagByVillage = areaTags[areaTagID];
        return areaID < hasTagByVillage.Count && hasTagByVillage[areaID];
    }

    /// <summary>
    /// Fills the list with the villages in view, and advances the animations of the territories. The corners of the view are nodes of the
    /// map, not of the world.
    /// </summary>
    public void UpdateArea(List<AreaInstance> refAreas, Int2 viewMin, Int2 viewMax)
    {
        foreach (var village in refAreas) village.isVisible = false;
        refAreas.Clear();
        collectionInst?.Update(refAreas, viewMin, viewMax);
    }

    /// <summary>Fills the list with the buildings that the fog of war hides in an area.</summary>
    /// <param name="min">Corner of the area with the lowest x and z, in the world.</param>
    /// <param name="max">Corner of the area with the highest x and z, in the world.</param>
    public void GetFogBuildings(List<AreaFogPoint> refPoints, Vector2 min, Vector2 max) =>
        GetFogPoints(collectionInst?.collection.fogBuildings, refPoints, min, max);

    /// <summary>Fills the list with the boxes, a kind of object on the map, that the fog of war hides in an area.</summary>
    /// <param name="min">Corner of the area with the lowest x and z, in the world.</param>
    /// <param name="max">Corner of the area with the highest x and z, in the world.</param>
    public void GetFogBoxes(List<AreaFogPoint> refPoints, Vector2 min, Vector2 max) =>
        GetFogPoints(collectionInst?.collection.fogBoxes, refPoints, min, max);

    /// <summary>Fills a list with those points that lie within an area of the world.</summary>
    void GetFogPoints(List<AreaFogPoint>? points, List<AreaFogPoint> found, Vector2 min, Vector2 max) =>
        AreaCollection.GetFogPointsIn(GetNodeCoord(min.X, min.Y), GetNodeCoord(max.X, max.Y), points, found);
}
