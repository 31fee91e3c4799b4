using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Stores the nodes of a map in the running game. Also shows the large decorations, such as mountains, which are visible from far away.
/// </summary>
public sealed class SectorManagerRuntime : SectorManagerT<MapNode>
{
    /// <summary>
    /// Squares of the quadtree with large decorations are divided until the distance from their centre to their sides is at most this.
    /// </summary>
    const float SmallestSquare = 160f;

    /// <summary>Number of tiles that are usually unpacked around the view. The pool of node arrays starts with this capacity.</summary>
    const int UsualTiles = 16;

    readonly World2D? m_world;

    /// <summary>Reader for unpacked tiles. It is reused for each tile to avoid allocations.</summary>
    readonly FastBinaryReader reader = new([], 0);

    /// <summary>Controllers of the large decorations that are shown or will be shown soon.</summary>
    readonly List<ForegroundCtrl> m_activeForegrounds = new(64);

    /// <summary>Finds the large decorations in view. Contains those of all unpacked tiles.</summary>
    TiledQuadTreeT<ForegroundCtrl>? m_foregroundQT;

    /// <summary>Creates the storage for the nodes of a map. The map still has to be loaded.</summary>
    /// <param name="world">The world that shows the map. If it is null, only the nodes are available, without decorations.</param>
    public SectorManagerRuntime(MapInfo? info, World2D? world) : base(info)
    {
        m_world = world;
        loader = new();
        setting = new(ExportSetting.ExportType.Runtime);
    }

    /// <summary>The villages of the map, or null when it has none.</summary>
    public AreaCollection? areaCollection { get; private set; }

    /// <summary>
    /// Pool of node arrays that all maps share. The world creates it before it loads the first map, to keep this work out of the map's
    /// first frame.
    /// </summary>
    public static ObjectArrayPoolT<MapNode> CommonNodes
    {
        get
        {
            var pool = ObjectArrayPoolT<MapNode>.Instance;
            if (pool.totalCount == 0) pool.Init(MapInfo.DefaultNodesPerTile, UsualTiles);
            return pool;
        }
    }

    /// <summary>Returns true when units can stand on a node. Returns false when the node is not loaded.</summary>
    public bool IsReachable(int x, int y) => GetNode(x, y).isReachable;

    public override void UpdateView(Vector2 min, Vector2 max, float delatTime, bool forceClearTile)
    {
        base.UpdateView(min, max, delatTime, forceClearTile);
        UpdateForeground(min, max);
    }

    /// <summary>Hides all large decorations.</summary>
    public void HideAllForegrounds()
    {
        foreach (var ctrl in m_activeForegrounds) ctrl.SetVisible(false, mapInfo!);
        m_activeForegrounds.Clear();
    }

    /// <summary>Adds the large decorations of a tile to the quadtree.</summary>
    public override void OnAfterTileLoaded(SectorTileT<MapNode> tile)
    {
        if (m_world is null || mapInfo is null || m_foregroundQT is null) return;
        var (tileX, tileY) = tile.mapCoord;
        for (var i = 0; i < tile.nodes.Length; i++)
        {
            var node = tile.nodes[i];
            if (!node.isValid || !node.isForegroundLarge) continue;
            var nodeInTile = config.GetNodeTileCoord(i);
            var (x, y) = config.CoordFromTileCoord(tileX, tileY, nodeInTile.X, nodeInTile.Y);
            var radius = node.GetForegroundMaxRadius(mapInfo.foregroundInfo);
            var ctrl = node.CreateCtrl(GetNodeIndex(x, y), GetNodePosition(x, y), radius, mapInfo, m_foregroundQT);
            ctrl?.lodLevel = m_world.GetMountainLODLevel(radius);
        }
    }

    /// <summary>Hides the large decorations of a tile and removes them from the quadtree.</summary>
    public override void OnBeforeTileUnloaded(SectorTileT<MapNode> tile)
    {
        if (m_world is null || mapInfo is null) return;
        foreach (var node in tile.nodes)
            if (node.foregroundCtrl is not null) node.RemoveCtrl(mapInfo, force: true, m_foregroundQT);
    }

    public void DrawGizmos(Vector2 wcenter) => m_foregroundQT?.DrawGizmos(wcenter);

    public override void Dispose()
    {
        base.Dispose();
        areaCollection?.Dispose();
        m_foregroundQT?.Dispose();
        m_nodesPool = null;
    }

    /// <summary>
    /// Width in nodes of the margin around the view that is unpacked together with it. Chunks are created up to two chunk sizes beyond the
    /// view, and also read the first nodes of the next chunk. A chunk reads its nodes only once, so all of them must be unpacked in time.
    /// </summary>
    protected override Int2 viewMargin =>
        m_world is null ? base.viewMargin : Int2.Max(base.viewMargin, m_world.nodesPerChunk * 2 + new Int2(2, 2));

    /// <summary>
    /// Creates the buffer for unpacked tiles and an empty quadtree. If the map does not state the size of the buffer, it is estimated.
    /// </summary>
    protected override void CreateCacheResource(int cachedNodesCount)
    {
        // The arrays in the shared pool only fit tiles of the default size.
        if (cachedNodesCount == MapInfo.DefaultNodesPerTile) m_nodesPool = CommonNodes;
        var bufferSize = mapInfo?.cacheBufferSize ?? 0;
        if (bufferSize <= 0) bufferSize = MathUtils.CeilOf(cachedNodesCount * MapNode.SerializeSizeBytes, BufferStep);
        m_cacheBuffer = new byte[bufferSize];
        m_foregroundQT = new();
        m_foregroundQT.Init<AABBIntersect>(MapOrigin, MapSize, SectorSize, SmallestSquare);
        areaCollection = GetComponent<AreaCollection>(create: false);
    }

    protected override BinaryReader Reader(byte[] data, int length)
    {
        reader.Restart(data, length);
        return reader;
    }

    /// <summary>
    /// Shows and hides the large decorations. A decoration appears when it is in view and large enough for the height of the camera. After
    /// that it stays until it leaves the view, even if the camera rises.
    /// </summary>
    void UpdateForeground(Vector2 min, Vector2 max)
    {
        if (m_world is null || mapInfo is null || m_foregroundQT is null) return;
        m_foregroundQT.UpdateQuadtree(min, max);

        // Hide the decorations that have left the view, and drop them from the list. Also drop decorations that are no longer wanted. These
        // are forests that scripts have removed, and they are hidden already.
        var keptCount = 0;
        for (var i = 0; i < m_activeForegrounds.Count; i++)
        {
            var ctrl = m_activeForegrounds[i];
            var isInView = ctrl.qtElem is { } element && m_foregroundQT.Intersect(element.m_position, element.m_radius);
            if (!isInView)
            {
                ctrl.SetVisible(false, mapInfo);
            }
            else if (ctrl.isWanted)
            {
                m_activeForegrounds[keptCount] = ctrl;
                keptCount++;
            }
        }
        m_activeForegrounds.RemoveRange(keptCount, m_activeForegrounds.Count - keptCount);

        // Show what has come into view, unless it is too small for the height of the camera.
        foreach (var ctrl in m_foregroundQT.activeObjs)
        {
            if (ctrl.isWanted)
            {
                // The decoration was requested before. If it is still waiting to be shown, this moves it to the front of the queue.
                ctrl.CheckJobFinished();
                continue;
            }
            var isTooSmall = ctrl.lodLevel < m_world.currentLODLevel;
            if (isTooSmall) continue;

            // SetVisible() does not show a forest that scripts have removed. In the next frame, the loop above drops it from the list.
            ctrl.SetVisible(true, mapInfo);
            m_activeForegrounds.Add(ctrl);
        }
    }
}
