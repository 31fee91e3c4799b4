namespace Trelm.Map;

/// <summary>A map where it lies in the world. The same map may lie in several places.</summary>
/// <remarks>
/// Three kinds of coordinates meet here: points of the world; nodes of the world, which all maps share; and nodes of the map itself,
/// whose (0, 0) is <see cref="virtualNodePivot"/> in the world.
/// </remarks>
public sealed partial class SectorManagerInstance : IDisposable
{
    const float FramesAhead = 20f;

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

    /// <summary>Its villages; null for a map without.</summary>
    public readonly AreaCollectionInstance? collectionInst;

    public readonly MapInfo mapInfo;
    public readonly SectorManagerRuntime mapData;

    (Vector2 Min, Vector2 Max)? lastView;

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
    /// <param name="x">The node of the world that becomes the map's (0, 0); an even row, or every second one is shifted.</param>
    /// <param name="realWorldPos">The place of the map's middle.</param>
    public void Teleport(int x, int y, Vector2 realWorldPos)
    {
        (virtualNodePivot, worldPivot) = (new(x, y), realWorldPos);
        worldMin = realWorldPos + mapData.MapOrigin;
        worldMax = worldMin + mapData.MapSize;
        LayOutChunks();
        collectionInst?.OnMoved();
    }

    /// <summary>Once a frame for the current map: files, tiles, decorations.</summary>
    /// <param name="min">The view's corner in the world.</param>
    public void Update(Vector2 min, Vector2 max, float elapsed, bool forceClearTile)
    {
        mapData.UpdateView(min - worldPivot, max - worldPivot, elapsed, forceClearTile);
        // decorations take a while to come: they are asked for where the view is going
        var (oldMin, oldMax) = lastView ?? (min, max);
        lastView = (min, max);
        Vector2 before = Vector2.Clamp((min - oldMin) * FramesAhead, -chunkSize, Vector2.Zero), beyond = Vector2.Clamp((max - oldMax) * FramesAhead, Vector2.Zero, chunkSize);
        // the bend's own column comes ahead already: the tiles under one more may not be prepared, and a chunk reads its nodes only once
        if (isStronglyBent) before.X = 0f;
        UpdateChunk(min + before, max + beyond, ChunkReleaseTime);
    }

    public void Dispose() => mapInfo.refCount--;

    /// <summary>Whether the map has a node of the world.</summary>
    public bool IsInMap(int ix, int iy) => mapData.IsCoordInMap(ix - virtualNodePivot.X, iy - virtualNodePivot.Y);

    /// <summary>The centre, in the world, of a node of the map.</summary>
    public Vector2 GetNodePosition(int x, int y) => mapData.GetNodePosition(x, y) + worldPivot;

    /// <summary>The map's node under a point of the world; it may lie outside.</summary>
    public Int2 GetNodeCoord(float x, float y) => mapData.GetNodeCoord(x - worldPivot.X, y - worldPivot.Y);

    /// <summary>Of a node of the world; false also where it is not loaded.</summary>
    public bool IsReachable(int x, int y) => mapData.IsReachable(x - virtualNodePivot.X, y - virtualNodePivot.Y);

    /// <summary>Of a node of the world: a mountain, or a river. False also where it is not loaded.</summary>
    public bool IsObstructed(int x, int y) => NodeAt(x, y) is { isValid: true, isObstructed: true };

    /// <summary>Hides the forest on a node of the world. False where the node is known to have none.</summary>
    public bool RemoveForest(int x, int y)
    {
        var node = NodeAt(x, y);
        if (node.isValid && !node.isForest) return false;
        if (node is not { isValid: true, foregroundCtrl: { } ctrl }) return true;
        ctrl.isHidden = true;
        ctrl.SetVisible(false, mapInfo);
        return true;
    }

    /// <summary>Lets the forest show again when its chunk next shows its decorations.</summary>
    public void RestoreForest(int x, int y)
    {
        if (NodeAt(x, y) is { isValid: true, isForest: true, foregroundCtrl: { } ctrl }) ctrl.isHidden = false;
    }

    public void DrawGizmos() => mapData.DrawGizmos(worldPivot);

    MapNode NodeAt(int x, int y) => mapData.GetNode(x - virtualNodePivot.X, y - virtualNodePivot.Y);
}
