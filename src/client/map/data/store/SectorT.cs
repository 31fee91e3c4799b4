using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A part of a map with a file of its own. It keeps the tiles packed.</summary>
public sealed class SectorT<T>(SectorManagerT<T> manager, int idx, uint randomSeed) where T : struct, INode<T>
{
    SectorTileT<T>[] tiles = [];
    bool isPreLoading;

    public readonly SectorManagerT<T> manager = manager;
    public int idx { get; } = idx;
    public Int2 coord { get; } = manager.config.GetSectorCoord(idx);
    public uint randomSeed { get; } = randomSeed;

    /// <summary>Also true where there is no file.</summary>
    public bool isLoaded { get; private set; }

    /// <summary>Its file must be written anew.</summary>
    public bool isDirty { get; private set; } = true;

    /// <summary>The view has come near it.</summary>
    public bool isInActiveList;

    /// <summary>Real time when it was last needed.</summary>
    public float lastActiveTime { get; private set; }

    /// <summary>Its unpacked tiles.</summary>
    public int activeTileCount
    {
        get;
        set
        {
            field = value;
            if (value == 0) lastActiveTime = Clock.RealTime;
        }
    }

    /// <summary>Asks for the file, without waiting for it.</summary>
    public void PreloadSector()
    {
        if (isLoaded || isPreLoading) return;
        isPreLoading = true;
        manager.loader?.PreLoadSectorAsync(idx);
    }

    /// <summary>Reads the file, unless that is done.</summary>
    public void Reload(bool forcePrepareAllTiles)
    {
        lastActiveTime = Clock.RealTime;
        if (!isLoaded)
        {
            InitTiles();
            if (manager.loader?.LoadSector(idx) is { } file)
            {
                ArraySegment<byte> rest = file;
                foreach (var tile in tiles) rest = tile.Load(rest);
            }
            isDirty = false;
            isLoaded = true;
        }
        if (forcePrepareAllTiles) PrepareAllTiles();
    }

    public void PrepareAllTiles()
    {
        foreach (var tile in tiles) tile.PrepareTile(prepareForeground: true);
    }

    public void Unload(bool save)
    {
        if (!isLoaded) return;
        if (save) Save();
        foreach (var tile in tiles) tile.Unload();
        isPreLoading = isLoaded = false;
    }

    /// <summary>Nobody has needed it for so many seconds.</summary>
    public bool CanUnload(float life) => isLoaded && activeTileCount == 0 && Clock.RealTime - lastActiveTime >= life;

    /// <summary>Writes the file where something has changed. Of a map of an older version, all files are written.</summary>
    public void Save()
    {
        if (isLoaded && manager.version.isTerrainUpgrade) manager.Save();
        if (!isLoaded || !isDirty || manager.loader is not { } loader) return;
        var data = Serialize();
        manager.isDirty |= loader.SaveSector(idx, data, data.Length, manager.setting.type == ExportSetting.ExportType.Editor);
        isDirty = false;
    }

    /// <summary>The file in the form that the store is set to: tile by tile, or for the server node by node.</summary>
    public byte[] Serialize()
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        if (manager.setting.type == ExportSetting.ExportType.Server)
        {
            var version = TerrainVersion.GetNodeVersion(ExportSetting.ExportType.Server);
            for (var i = 0; isLoaded && i < GetNodeCount(); i++) GetNode(i).Save(writer, version, manager);
        }
        else
            foreach (var tile in tiles) tile.Save(writer);
        return stream.ToArray();
    }

    public void MarkDirty(bool dirty) => isDirty = dirty;

    public int GetNodeCount() => manager.config.nodesPerSector;

    /// <summary>Null outside the sector, and before it was first loaded.</summary>
    public SectorTileT<T>? GetTile(int x, int y) => GetTile(manager.config.GetTileIndex(x, y));

    /// <inheritdoc cref="GetTile(int, int)"/>
    public SectorTileT<T>? GetTile(int idx) => (uint)idx < (uint)tiles.Length ? tiles[idx] : null;

    /// <summary>By its place in the sector.</summary>
    public T GetNode(int x, int y) => TileOf(x, y, out var place)?.GetNode(place.X, place.Y) ?? T.Invalid;

    /// <inheritdoc cref="GetNode(int, int)"/>
    public T GetNode(int idx)
    {
        var (x, y) = manager.config.GetNodeSectorCoord(idx);
        return GetNode(x, y);
    }

    /// <param name="markDirty">The file must be written anew.</param>
    public void SetNode(int x, int y, in T val, bool markDirty)
    {
        TileOf(x, y, out var place)?.SetNode(place.X, place.Y, val, dirty: true);
        isDirty |= markDirty;
    }

    /// <inheritdoc cref="SetNode(int, int, in T, bool)"/>
    public void SetNode(int idx, in T val, bool markDirty)
    {
        var (x, y) = manager.config.GetNodeSectorCoord(idx);
        SetNode(x, y, val, markDirty);
    }

    SectorTileT<T>? TileOf(int x, int y, out Int2 place)
    {
        manager.config.CoordToTileCoord(x, y, out var tile, out place);
        return GetTile(tile.X, tile.Y);
    }

    void InitTiles()
    {
        if (tiles.Length == manager.config.tilesPerSector) return;
        MathUtils.Random.InitSeed(randomSeed);
        tiles = new SectorTileT<T>[manager.config.tilesPerSector];
        for (var i = 0; i < tiles.Length; i++) tiles[i] = new(this, manager.config.GetTileCoord(i), MathUtils.Random.Uint());
    }
}
