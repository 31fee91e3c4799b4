namespace Trelm.Map;

/// <summary>One city's map as it lies in the world. The place of its answers: no map is loaded yet.</summary>
public sealed class SectorManagerInstance
{
    /// <summary>The city.</summary>
    public int id;

    /// <summary>The part of the ground that it covers.</summary>
    public Vector2 worldMin, worldMax;

    /// <summary>Its villages; null for a map without.</summary>
    public AreaCollectionInstance? collectionInst;
    public MapInfo? mapInfo;

    /// <summary>Which village, from 0, has a node of the world; -1 for none.</summary>
    public int GetAreaIdx(int ix, int iy) => -1;

    public bool IsWithinAreaTag(int areaID, int areaTagID) => false;

    /// <summary>Fills the list with the buildings of the fog between two points of the ground.</summary>
    public void GetFogBuildings(List<AreaFogPoint> refPoints, Vector2 min, Vector2 max) => refPoints.Clear();

    /// <summary>Fills the list with the boxes of the fog between two points of the ground.</summary>
    public void GetFogBoxes(List<AreaFogPoint> refPoints, Vector2 min, Vector2 max) => refPoints.Clear();
}
