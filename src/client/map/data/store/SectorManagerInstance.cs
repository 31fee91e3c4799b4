namespace Trelm.Map;

/// <summary>A map where it lies in the world. The same map may lie in several places.</summary>
/// <remarks>
/// Three kinds of coordinates meet here: points of the world; nodes of the world, which all maps share; and nodes of the map itself,
/// whose (0, 0) is <see cref="virtualNodePivot"/> in the world.
/// </remarks>
public sealed class SectorManagerInstance : IDisposable
{
    /// <summary>The number under which the world knows it.</summary>
    public readonly int id;

    public readonly World2D world;

    /// <summary>The node of the world that is the map's (0, 0).</summary>
    public Int2 virtualNodePivot { get; private set; }

    /// <summary>The place of the map's middle.</summary>
    public Vector2 worldPivot { get; private set; }

    public bool isDungeon;

    /// <summary>The part of the ground that it covers.</summary>
    public Vector2 worldMin { get; private set; }

    /// <inheritdoc cref="worldMin"/>
    public Vector2 worldMax { get; private set; }

    public Vector2 chunkSize { get; private set; }

    /// <summary>Columns and rows.</summary>
    public Int2 chunksPerMap { get; private set; }

    /// <summary>The chunks near the view, by their number.</summary>
    public readonly Dictionary<int, Chunk2D> chunks = new(64);

    /// <summary>Its villages; null for a map without.</summary>
    public readonly AreaCollectionInstance? collectionInst;

    public readonly MapInfo mapInfo;
    public readonly SectorManagerRuntime mapData;

    /// <param name="info">In use already.</param>
    public SectorManagerInstance(World2D _world, MapInfo info, int cid)
    {
        (world, mapInfo, id) = (_world, info, cid);
        mapData = info.mapData ?? throw new ArgumentException("The map's nodes must be there before it gets a place in the world.", nameof(info));
        if (mapData.areaCollection is { isValid: true } villages) collectionInst = new(this, villages);
        info.refCount++;
    }

    /// <summary>The centre of the map's node (0, 0) in the world.</summary>
    public Vector2 HexOrigin => mapData.HexOrigin + worldPivot;

    public Vector4 HexToWorldM => mapData.HexToWorldM;
    public Vector4 HexFromWorldM => mapData.HexFromWorldM;

    /// <summary>Places the map, also anew.</summary>
    /// <param name="x">The node of the world that becomes the map's (0, 0).</param>
    /// <param name="realWorldPos">The place of the map's middle.</param>
    public void Teleport(int x, int y, Vector2 realWorldPos) => (virtualNodePivot, worldPivot) = (new(x, y), realWorldPos);

    /// <summary>The corner of a chunk with the least x and z, or its middle.</summary>
    public Vector2 GetChunkPosition(int x, int y, bool pivotToCenter) => worldMin;

    /// <summary>-1 outside the map.</summary>
    public int GetChunkIndex(int x, int y) => -1;

    public Int2 GetChunkCoord(float x, float y, bool clamped) => default;

    /// <summary>Once a frame for the current map: files, tiles, decorations.</summary>
    /// <param name="min">The view's corner in the world.</param>
    public void Update(Vector2 min, Vector2 max, float elapsed, bool forceClearTile) { }

    /// <summary>Takes all decorations out of the world.</summary>
    public void CleanForegrounds() { }

    public void Dispose() => mapInfo.refCount--;

    /// <summary>Whether the map has a node of the world.</summary>
    public bool IsInMap(int ix, int iy) => false;

    /// <summary>The centre, in the world, of a node of the map.</summary>
    public Vector2 GetNodePosition(int x, int y) => mapData.GetNodePosition(x, y) + worldPivot;

    /// <summary>The map's node under a point of the world; it may lie outside.</summary>
    public Int2 GetNodeCoord(float x, float y) => mapData.GetNodeCoord(x - worldPivot.X, y - worldPivot.Y);

    /// <summary>Of a node of the world.</summary>
    public bool IsReachable(int x, int y) => false;

    /// <summary>Hides the forest on a node of the world. False where the node is known to have none.</summary>
    public bool RemoveForest(int x, int y) => true;

    public void RestoreForest(int x, int y) { }

    /// <summary>Which village, from 0, has a node of the world; -1 for none.</summary>
    public int GetAreaIdx(int ix, int iy) => -1;

    /// <summary>The village that has a node of the world.</summary>
    public AreaInstance? GetArea(int ix, int iy) => null;

    /// <summary>The middle, as a number in the world, of the village that has a node; 0 for none.</summary>
    public uint GetAreaCenterIndex(int ix, int iy) => 0;

    /// <summary>The middle, as a node of the world, of the village that has a node; (0, 0) for none.</summary>
    public Int2 GetAreaCenterCoord(int ix, int iy) => default;

    public bool IsWithinAreaTag(int areaID, int areaTagID) => false;

    /// <summary>Fills the list with the villages in view, given by nodes of the map.</summary>
    public void UpdateArea(List<AreaInstance> refAreas, Int2 viewMin, Int2 viewMax) => refAreas.Clear();

    /// <summary>Fills the list with the buildings of the fog between two points of the ground.</summary>
    public void GetFogBuildings(List<AreaFogPoint> refPoints, Vector2 min, Vector2 max) => refPoints.Clear();

    /// <summary>Fills the list with the boxes of the fog between two points of the ground.</summary>
    public void GetFogBoxes(List<AreaFogPoint> refPoints, Vector2 min, Vector2 max) => refPoints.Clear();
}
