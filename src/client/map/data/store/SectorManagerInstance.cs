namespace Trelm.Map;

/// <summary>A map at its position in the world. The same map can be placed several times, each time with its own instance.</summary>
/// <remarks>
/// Three kinds of coordinates are used here: positions in the world; nodes of the world, which all maps share; and nodes of this map. The
/// map's node (0, 0) is the node <see cref="virtualNodePivot"/> of the world.
/// </remarks>
public sealed partial class SectorManagerInstance : IDisposable
{
    /// <summary>Number of frames by which decorations are requested before they come into view.</summary>
    const float FramesAhead = 20f;

    /// <summary>Id of this instance in the world.</summary>
    public readonly int id;

    public readonly World2D world;

    /// <summary>The node of the world at which the map's node (0, 0) lies.</summary>
    public Int2 virtualNodePivot { get; private set; }

    /// <summary>Position of the map's centre in the world.</summary>
    public Vector2 worldPivot { get; private set; }

    public bool isDungeon;

    /// <summary>Corner with the lowest x and z of the area that the map covers in the world.</summary>
    public Vector2 worldMin { get; private set; }

    /// <summary>Corner with the highest x and z of the area that the map covers in the world.</summary>
    public Vector2 worldMax { get; private set; }

    /// <summary>The villages of the map, or null when it has none.</summary>
    public readonly AreaCollectionInstance? collectionInst;

    public readonly MapInfo mapInfo;
    public readonly SectorManagerRuntime mapData;

    /// <summary>The view of the last frame, from which the direction of the movement is calculated.</summary>
    (Vector2 Min, Vector2 Max)? lastView;

    /// <summary>Creates an instance of a map. <see cref="Teleport"/> has to set its position before it is used.</summary>
    /// <param name="info">A map whose nodes are available, which <see cref="MapInfo.Init"/> ensures.</param>
    /// <param name="cid">Id of this instance in the world.</param>
    public SectorManagerInstance(World2D _world, MapInfo info, int cid)
    {
        world = _world;
        mapInfo = info;
        id = cid;
        mapData = info.mapData
            ?? throw new ArgumentException("Call Init() on the map before it is placed in the world.", nameof(info));
        if (mapData.areaCollection is { isValid: true } villages) collectionInst = new(this, villages);
        info.refCount++;
    }

    /// <summary>Position of the centre of the map's node (0, 0) in the world.</summary>
    public Vector2 HexOrigin => mapData.HexOrigin + worldPivot;

    /// <inheritdoc cref="SectorManager.HexToWorldM"/>
    public Vector4 HexToWorldM => mapData.HexToWorldM;

    /// <inheritdoc cref="SectorManager.HexFromWorldM"/>
    public Vector4 HexFromWorldM => mapData.HexFromWorldM;

    /// <summary>
    /// Sets the place of the map in the grid of the world, and its position on the ground. The grid only numbers the nodes of all maps, so
    /// the two need not match. Can be called again to move the map.
    /// </summary>
    /// <param name="x">Column of the world's node at which the map's node (0, 0) will lie.</param>
    /// <param name="y">Row of that node. It has to be even, because odd rows are shifted by half a node.</param>
    /// <param name="realWorldPos">Position of the map's centre on the ground.</param>
    public void Teleport(int x, int y, Vector2 realWorldPos)
    {
        virtualNodePivot = new(x, y);
        worldPivot = realWorldPos;
        worldMin = realWorldPos + mapData.MapOrigin;
        worldMax = worldMin + mapData.MapSize;
        LayOutChunks();
        collectionInst?.OnMoved();
    }

    /// <summary>
    /// Loads the part of the map that is in view, and shows its decorations. This is called once per frame for the current map.
    /// </summary>
    /// <param name="min">Corner of the view with the lowest x and z, in the world.</param>
    /// <param name="max">Corner of the view with the highest x and z, in the world.</param>
    /// <param name="elapsed">Seconds since the last frame.</param>
    /// <param name="forceClearTile">True to release tiles that are out of view at once instead of after some time.</param>
    public void Update(Vector2 min, Vector2 max, float elapsed, bool forceClearTile)
    {
        mapData.UpdateView(min - worldPivot, max - worldPivot, elapsed, forceClearTile);
        // Decorations take some time to load. To request them early, extend the view in the direction in which it moves, by one chunk at
        // most.
        var (oldMin, oldMax) = lastView ?? (min, max);
        lastView = (min, max);
        var minExtension = Vector2.Clamp((min - oldMin) * FramesAhead, -chunkSize, Vector2.Zero);
        var maxExtension = Vector2.Clamp((max - oldMax) * FramesAhead, Vector2.Zero, chunkSize);
        // If the world is drawn strongly curved, more distant ground is visible, so UpdateChunk() already adds a column of chunks on the
        // side with the lower x. Do not extend the view there as well: tiles that far away may not be unpacked yet. A chunk reads its nodes
        // only once, so it would stay empty.
        if (showsColumnAhead) minExtension.X = 0f;
        UpdateChunk(min + minExtension, max + maxExtension, autoReleaseTime: ReleaseStartTime);
    }

    public void Dispose() => mapInfo.refCount--;

    /// <summary>Returns true when a node of the world lies in this map.</summary>
    public bool IsInMap(int ix, int iy) => mapData.IsCoordInMap(ix - virtualNodePivot.X, iy - virtualNodePivot.Y);

    /// <summary>Returns the position in the world of the centre of one of the map's nodes.</summary>
    public Vector2 GetNodePosition(int x, int y) => mapData.GetNodePosition(x, y) + worldPivot;

    /// <summary>Returns the map's node at a position in the world. It may lie outside the map.</summary>
    public Int2 GetNodeCoord(float x, float y) => mapData.GetNodeCoord(x - worldPivot.X, y - worldPivot.Y);

    /// <summary>Returns true when units can stand on a node of the world. Returns false when the node is not loaded.</summary>
    public bool IsReachable(int x, int y) => mapData.IsReachable(x - virtualNodePivot.X, y - virtualNodePivot.Y);

    /// <summary>
    /// Returns true when a mountain or a river blocks a node of the world. Returns false when the node is not loaded.
    /// </summary>
    public bool IsObstructed(int x, int y) => GetNodeOfWorld(x, y) is { isValid: true, isObstructed: true };

    /// <summary>Hides the forest on a node of the world.</summary>
    /// <returns>
    /// False if the node has no forest. If the node is not loaded, the result is true, because there may be a forest. The world then
    /// remembers the node, and does not show a forest there later.
    /// </returns>
    public bool RemoveForest(int x, int y)
    {
        var node = GetNodeOfWorld(x, y);
        if (!node.isValid) return true;
        if (!node.isForest) return false;
        if (node.foregroundCtrl is { } ctrl)
        {
            ctrl.isHidden = true;
            ctrl.SetVisible(false, mapInfo);
        }
        return true;
    }

    /// <summary>
    /// Allows a hidden forest on a node of the world to appear again. This happens when its chunk next shows its decorations.
    /// </summary>
    public void RestoreForest(int x, int y)
    {
        if (GetNodeOfWorld(x, y) is { isValid: true, isForest: true, foregroundCtrl: { } ctrl }) ctrl.isHidden = false;
    }

    public void DrawGizmos() => mapData.DrawGizmos(worldPivot);

    /// <summary>Returns the node with the given coordinates in the world. It is invalid when nothing is loaded there.</summary>
    MapNode GetNodeOfWorld(int x, int y) => mapData.GetNode(x - virtualNodePivot.X, y - virtualNodePivot.Y);
}
