using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// A rectangular part of a map that is saved in its own file. It consists of tiles, which stay compressed until they are needed.
/// </summary>
public sealed class SectorT<T>(SectorManagerT<T> manager, int idx, uint randomSeed) where T : struct, INode<T>
{
    /// <summary>The tiles of the sector, row by row. Empty until the sector is loaded for the first time.</summary>
    SectorTileT<T>[] tiles = [];

    /// <summary>True after <see cref="PreloadSector"/> has started to load the file.</summary>
    bool isPreLoading;

    public readonly SectorManagerT<T> manager = manager;

    /// <summary>Index of the sector in the map.</summary>
    public int idx { get; } = idx;

    /// <summary>Position of the sector in the map, counted in sectors.</summary>
    public Int2 coord { get; } = manager.config.GetSectorCoord(idx);

    /// <summary>Seed from which the seeds of the tiles are derived.</summary>
    public uint randomSeed { get; } = randomSeed;

    /// <summary>True after the file was read. Also true when the sector has no file.</summary>
    public bool isLoaded { get; private set; }

    /// <summary>True when the sector has changes that are not in its file yet.</summary>
    public bool isDirty { get; private set; } = true;

    /// <summary>True while the sector manager has this sector in its list of sectors that are or were near the view.</summary>
    public bool isInActiveList;

    /// <summary>Value of <see cref="Clock.RealTime"/> when the sector was last used.</summary>
    public float lastActiveTime { get; private set; }

    /// <summary>Number of tiles whose nodes are unpacked. Tiles with blank nodes, which were never saved, do not count.</summary>
    public int activeTileCount
    {
        get;
        set
        {
            field = value;
            if (value == 0) lastActiveTime = Clock.RealTime;
        }
    }

    /// <summary>Starts to load the file in the background.</summary>
    public void PreloadSector()
    {
        if (isLoaded || isPreLoading) return;
        isPreLoading = true;
        manager.loader?.PreLoadSectorAsync(idx);
    }

    /// <summary>Loads the sector from its file, unless it is loaded already.</summary>
    /// <param name="forcePrepareAllTiles">True to unpack all tiles, too.</param>
    public void Reload(bool forcePrepareAllTiles)
    {
        lastActiveTime = Clock.RealTime;
        if (!isLoaded)
        {
            InitTiles();
            if (manager.loader?.LoadSector(idx) is { } file)
            {
                // Each tile takes its data from the start, and returns the rest for the following tiles.
                ArraySegment<byte> rest = file;
                foreach (var tile in tiles) rest = tile.Load(rest);
            }
            isDirty = false;
            isLoaded = true;
        }
        if (forcePrepareAllTiles) PrepareAllTiles();
    }

    /// <summary>Unpacks all tiles.</summary>
    public void PrepareAllTiles()
    {
        foreach (var tile in tiles) tile.PrepareTile(prepareForeground: true);
    }

    /// <summary>Releases the contents of the sector. They can be loaded again from the file.</summary>
    /// <param name="save">True to save changes before.</param>
    public void Unload(bool save)
    {
        if (!isLoaded) return;
        if (save) Save();
        foreach (var tile in tiles) tile.Unload();
        isPreLoading = isLoaded = false;
    }

    /// <summary>Returns true when the sector is loaded but has not been used for the given number of seconds.</summary>
    public bool CanUnload(float life) => isLoaded && activeTileCount == 0 && Clock.RealTime - lastActiveTime >= life;

    /// <summary>
    /// Saves the sector to its file if it has changes. If the map was loaded in an older format, saves all sectors in the newest one.
    /// </summary>
    public void Save()
    {
        if (!isLoaded) return;
        // If the map has an older format, let the manager convert the whole map. It sets the new version first and then calls this method
        // for each sector, so these calls do not get here again.
        if (manager.version.isTerrainUpgrade) manager.Save();
        if (!isDirty || manager.loader is not { } loader) return;
        var data = Serialize();

        // SaveSector() returns true when the contents of the file have changed. The manager reports this to the caller of its Save().
        var needsComparison = manager.setting.type == ExportSetting.ExportType.Editor;
        manager.isDirty |= loader.SaveSector(idx, data, data.Length, checkMd5: needsComparison);
        isDirty = false;
    }

    /// <summary>
    /// Returns the contents of the sector's file in the current export format: single nodes for the server, otherwise compressed tiles.
    /// </summary>
    public byte[] Serialize()
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        if (manager.setting.type == ExportSetting.ExportType.Server)
        {
            var version = TerrainVersion.GetNodeVersion(ExportSetting.ExportType.Server);
            // A sector that is not loaded has no nodes to write.
            var nodeCount = isLoaded ? GetNodeCount() : 0;
            for (var i = 0; i < nodeCount; i++) GetNode(i).Save(writer, version, manager);
        }
        else
        {
            foreach (var tile in tiles) tile.Save(writer);
        }
        return stream.ToArray();
    }

    public void MarkDirty(bool dirty) => isDirty = dirty;

    public int GetNodeCount() => manager.config.nodesPerSector;

    /// <summary>Returns a tile of the sector. Returns null outside the sector, or if the sector has never been loaded.</summary>
    public SectorTileT<T>? GetTile(int x, int y) => GetTile(manager.config.GetTileIndex(x, y));

    /// <inheritdoc cref="GetTile(int, int)"/>
    public SectorTileT<T>? GetTile(int idx) => (uint)idx < (uint)tiles.Length ? tiles[idx] : null;

    /// <summary>Returns a node by its position in the sector, or an invalid node where nothing is loaded.</summary>
    public T GetNode(int x, int y) => GetTileOfNode(x, y, out var nodeInTile)?.GetNode(nodeInTile.X, nodeInTile.Y) ?? T.Invalid;

    /// <inheritdoc cref="GetNode(int, int)"/>
    public T GetNode(int idx)
    {
        var (x, y) = manager.config.GetNodeSectorCoord(idx);
        return GetNode(x, y);
    }

    /// <summary>Replaces a node, which is given by its position in the sector. Has no effect where nothing is loaded.</summary>
    /// <param name="markDirty">True if the change has to be saved to the sector's file.</param>
    public void SetNode(int x, int y, in T val, bool markDirty)
    {
        // The tile always counts as changed, so that the map editor keeps the new node when the tile leaves the view.
        GetTileOfNode(x, y, out var nodeInTile)?.SetNode(nodeInTile.X, nodeInTile.Y, val, dirty: true);
        isDirty |= markDirty;
    }

    /// <inheritdoc cref="SetNode(int, int, in T, bool)"/>
    public void SetNode(int idx, in T val, bool markDirty)
    {
        var (x, y) = manager.config.GetNodeSectorCoord(idx);
        SetNode(x, y, val, markDirty);
    }

    /// <summary>Returns the tile that contains a node of the sector, and the position of the node in this tile.</summary>
    SectorTileT<T>? GetTileOfNode(int x, int y, out Int2 nodeInTile)
    {
        manager.config.CoordToTileCoord(x, y, out var tile, out nodeInTile);
        return GetTile(tile.X, tile.Y);
    }

    /// <summary>Creates the tiles when the sector is loaded for the first time.</summary>
    void InitTiles()
    {
        if (tiles.Length == manager.config.tilesPerSector) return;
        MathUtils.Random.InitSeed(randomSeed);
        tiles = new SectorTileT<T>[manager.config.tilesPerSector];
        for (var i = 0; i < tiles.Length; i++) tiles[i] = new(this, manager.config.GetTileCoord(i), MathUtils.Random.Uint());
    }
}
