using Trelm.Foundation;

namespace Trelm.Map;

// Loading of the area in view, and release of areas that have been out of view for some time. All times are in seconds of real time.
public abstract partial class SectorManagerT<T>
{
    /// <summary>Seconds after which an unused tile is released.</summary>
    const float TILE_UNLOAD_ELAPSED = 15f;

    /// <summary>Seconds after which an unused sector is unloaded.</summary>
    const float SECTOR_UNLOAD_ELAPSED = 120f;

    /// <summary>Unused sectors are unloaded only when the list of active sectors is longer than this.</summary>
    const int LOADED_SECTOR_MAX = 16;

    /// <summary>Width in nodes of the margin around the view that is unpacked together with it.</summary>
    protected virtual Int2 viewMargin => new(20, 20);

    /// <summary>The unpacked tiles by their index in the map.</summary>
    readonly Dictionary<int, SectorTileT<T>> m_activeTiles = new(16);

    /// <summary>The sectors that are or were near the view.</summary>
    readonly List<SectorT<T>> m_activeSectors = new(8);

    /// <summary>Tiles that could not be read, with the time of the next attempt.</summary>
    readonly Dictionary<int, float> damagedTiles = [];

    /// <summary>Indices of the sectors for which an error was logged. Each of them is logged only once.</summary>
    readonly HashSet<int> reportedSectors = [];

    public override void PreLoad(Vector2 min, Vector2 max) => PreLoadSector(GetNodeCoord(min.X, min.Y), GetNodeCoord(max.X, max.Y));

    /// <summary>Loads the tiles in view, and releases tiles and sectors that have been out of view for some time.</summary>
    /// <param name="forceClearTile">True to release tiles that are out of view at once instead of after some time.</param>
    public override void UpdateView(Vector2 min, Vector2 max, float delatTime, bool forceClearTile)
    {
        if (config.nodesPerMap == 0) return;
        var nodeMin = GetNodeCoord(min.X, min.Y) - viewMargin;
        var nodeMax = GetNodeCoord(max.X, max.Y) + viewMargin;
        PreLoadSector(nodeMin, nodeMax);
        config.CoordToTileCoord(nodeMin.X, nodeMin.Y, out var tileMin, out _);
        config.CoordToTileCoord(nodeMax.X, nodeMax.Y, out var tileMax, out _);
        // The tiles next to the loaded ones count as needed, too, so that they are still there when the view moves back.
        ReleaseTiles(tileMin - Int2.One, tileMax + Int2.One, forceClearTile);
        PrepareTiles(tileMin, tileMax);
        UnloadSectors();
    }

    /// <summary>Loads all sectors. A damaged file is logged, and the others are still loaded.</summary>
    public override void LoadAll()
    {
        foreach (var sector in sectors)
        {
            try { sector.Reload(forcePrepareAllTiles: true); }
            catch (Exception exception) { LogDamagedSector(sector, exception); }
        }
    }

    /// <summary>Releases the nodes of all tiles.</summary>
    public void ClearTiles()
    {
        foreach (var tile in m_activeTiles.Values) tile.UnPrepareTile();
        m_activeTiles.Clear();
    }

    /// <summary>
    /// Starts to load the sector files up to one tile beyond the given nodes, so that they are ready when the view arrives there.
    /// </summary>
    void PreLoadSector(Int2 imin, Int2 imax)
    {
        var tileSize = new Int2(config.nodesPerTileX, config.nodesPerTileY);
        var min = Int2.Max(imin - tileSize, Int2.Zero);
        var max = Int2.Min(imax + tileSize, new(MapWidth - 1, MapHeight - 1));
        config.CoordToSectorCoord(min.X, min.Y, out var firstSector, out _);
        config.CoordToSectorCoord(max.X, max.Y, out var lastSector, out _);
        for (var y = firstSector.Y; y <= lastSector.Y; y++)
            for (var x = firstSector.X; x <= lastSector.X; x++)
            {
                if (GetSector(x, y) is not { } sector) continue;
                sector.PreloadSector();
                AddToActiveSectors(sector);
            }
    }

    /// <summary>
    /// Releases the nodes of tiles that lie outside of a range and were not needed for some time. Tiles in the range count as needed now.
    /// </summary>
    /// <param name="atOnce">True to release the tiles without waiting.</param>
    void ReleaseTiles(Int2 keepMin, Int2 keepMax, bool atOnce)
    {
        foreach (var (tileIndex, tile) in m_activeTiles)
        {
            var (x, y) = tile.mapCoord;
            var isNearView = MathUtils.PointInAABB(keepMin, keepMax, x, y);
            if (isNearView)
            {
                // If the tile is already unpacked, this only renews its time stamp.
                tile.PrepareTile(prepareForeground: true);
            }
            else if (atOnce || Clock.RealTime - tile.timeStamp >= TILE_UNLOAD_ELAPSED)
            {
                tile.UnPrepareTile();
                // A dictionary allows removing entries during the loop.
                m_activeTiles.Remove(tileIndex);
            }
        }
    }

    /// <summary>Loads and unpacks all tiles in a range, which can extend beyond the map.</summary>
    void PrepareTiles(Int2 tileMin, Int2 tileMax)
    {
        // TileToSector() divides by the size of a sector and rounds towards 0. So it assigns positions just before the map, such as column
        // -1, to the first sector. Include them: they have no tiles, but LoadTile() loads the file of the sector, which is then ready when
        // the view reaches the map. Positions behind the last tile belong to no sector.
        var firstPosition = new Int2(1 - config.tilesPerSectorX, 1 - config.tilesPerSectorY);
        var lastPosition = new Int2(config.tilesPerMapX - 1, config.tilesPerMapY - 1);
        tileMin = Int2.Max(tileMin, firstPosition);
        tileMax = Int2.Min(tileMax, lastPosition);
        for (var y = tileMin.Y; y <= tileMax.Y; y++)
            for (var x = tileMin.X; x <= tileMax.X; x++)
            {
                config.TileToSector(x, y, out var sectorCoord, out var tileInSector);
                if (GetSector(sectorCoord.X, sectorCoord.Y) is not { } sector) continue;
                AddToActiveSectors(sector);
                LoadTile(sector, tileInSector, config.GetTileMapIndex(x, y));
            }
    }

    /// <summary>
    /// Loads the sector if necessary and unpacks one of its tiles. For a position without a tile, only loads the sector. If a file is
    /// damaged, only its own part of the map stays empty: the error is logged once, and reading is tried again later.
    /// </summary>
    void LoadTile(SectorT<T> sector, Int2 tileInSector, int tileIndex)
    {
        if (IsWaitingForRetry(tileIndex)) return;
        try
        {
            sector.Reload(forcePrepareAllTiles: false);
            if (sector.GetTile(tileInSector.X, tileInSector.Y) is not { } tile) return;
            tile.PrepareTile(prepareForeground: true);
            m_activeTiles.TryAdd(tileIndex, tile);
        }
        catch (Exception exception)
        {
            // Remember when to try again. The delay is the same as for releasing unused tiles.
            damagedTiles[tileIndex] = Clock.RealTime + TILE_UNLOAD_ELAPSED;
            LogDamagedSector(sector, exception);
        }
    }

    /// <summary>Returns true when a tile could not be read, and it is too early to try it again.</summary>
    bool IsWaitingForRetry(int tileIndex) => damagedTiles.TryGetValue(tileIndex, out var retryTime) && Clock.RealTime < retryTime;

    void LogDamagedSector(SectorT<T> sector, Exception exception)
    {
        var isFirstError = reportedSectors.Add(sector.idx);
        if (isFirstError) DebugUtil.LogE($"The map's file {loader?.GetSectorPath(sector.idx)} is damaged: {exception.Message}");
    }

    /// <summary>Unloads sectors that were not used for some time, if there are many.</summary>
    void UnloadSectors()
    {
        if (m_activeSectors.Count <= LOADED_SECTOR_MAX) return;

        // Only the map editor changes sectors, and it discards the changes while it tries out the game.
        var keepsChanges = isEditable && !App.IsPlaying;
        // Move the sectors that stay to the front of the list, and cut off the rest.
        var keptCount = 0;
        for (var i = 0; i < m_activeSectors.Count; i++)
        {
            var sector = m_activeSectors[i];
            if (sector.CanUnload(SECTOR_UNLOAD_ELAPSED))
            {
                sector.Unload(save: keepsChanges);
                sector.isInActiveList = false;
            }
            else
            {
                m_activeSectors[keptCount] = sector;
                keptCount++;
            }
        }
        m_activeSectors.RemoveRange(keptCount, m_activeSectors.Count - keptCount);
    }

    void AddToActiveSectors(SectorT<T> sector)
    {
        if (sector.isInActiveList) return;
        sector.isInActiveList = true;
        m_activeSectors.Add(sector);
    }
}
