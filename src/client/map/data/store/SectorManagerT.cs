using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Stores the nodes of a map. Sectors are loaded from files, and their tiles are unpacked while they are needed.</summary>
public abstract partial class SectorManagerT<T> : SectorManager where T : struct, INode<T>
{
    static readonly GzipUnpacker unpacker = new();

    SectorT<T>[] sectors = [];

    /// <summary>Pool of node arrays for the unpacked tiles. If it is null, a new array is allocated for each tile.</summary>
    protected ObjectArrayPoolT<T>? m_nodesPool;

    /// <summary>Buffer into which tiles are decompressed one after another.</summary>
    protected byte[] m_cacheBuffer = [];

    protected SectorManagerT(MapInfo? mInfo) => mapInfo = mInfo;

    /// <summary>True when saving has changed at least one file.</summary>
    public bool isDirty { get; set; }

    /// <summary>True when changed nodes are kept after their tile is released.</summary>
    public virtual bool isEditable => false;

    /// <summary>Size in bytes of the largest saved tile before compression, rounded up. Setting a smaller value has no effect.</summary>
    public int CacheBufferSize { get; set => field = Math.Max(field, MathUtils.CeilOf(value, 128)); }

    /// <summary>Creates a map with blank nodes.</summary>
    /// <param name="createFolder">Whether to create an empty folder for the sector files, too.</param>
    public void Create(int w, int h, int tileX, int tileY, int sectorX, int sectorY, uint seed, float innerRadius, bool createFolder)
    {
        if (createFolder) loader?.CreateFolders();
        config.InitConfig(w, h, tileX, tileY, sectorX, sectorY);
        InitHexagonMap(innerRadius);
        randomSeed = seed;
        CreateSectors();
    }

    /// <summary>Loads the manifest of a map. The sectors are loaded later, when they are needed.</summary>
    /// <exception cref="InvalidDataException">The manifest is damaged.</exception>
    public void Load(string? assetPath, string dataFolder, float innerRadius)
    {
        loader?.Load(assetPath, dataFolder);
        LoadManifest();
        Create(
            config.nodesPerMapX, config.nodesPerMapY, config.nodesPerTileX, config.nodesPerTileY,
            config.tilesPerSectorX, config.tilesPerSectorY, randomSeed, innerRadius, createFolder: false);
    }

    /// <summary>Saves all changes. Returns true when this has changed at least one file.</summary>
    public bool Save()
    {
        if (version.isTerrainUpgrade) PrepareFormatUpgrade();
        foreach (var sector in sectors) sector.Save();
        SaveManifest(loader);
        version = new(setting.type);
        var hasChanged = isDirty;
        isDirty = false;
        return hasChanged;
    }

    /// <summary>Returns a sector, or null outside the map.</summary>
    public SectorT<T>? GetSector(int idx) => (uint)idx < (uint)sectors.Length ? sectors[idx] : null;

    /// <inheritdoc cref="GetSector(int)"/>
    public SectorT<T>? GetSector(int x, int y) => GetSector(config.GetSectorIndex(x, y));

    public void LoadSector(int idx) => sectors[idx].Reload(forcePrepareAllTiles: false);
    public void SaveSector(int idx) => sectors[idx].Save();

    public ArrayWrapper<T> GetNodes() => m_nodesPool?.Get() ?? new(config.nodesPerTile);
    public void ReleaseNodes(ArrayWrapper<T> nodes) => m_nodesPool?.Release(nodes);

    /// <summary>Decompresses a block. The returned reader is valid until the next call.</summary>
    public BinaryReader Unpack(ReadOnlySpan<byte> packed)
    {
        var length = unpacker.Unpack(packed, ref m_cacheBuffer);
        return Reader(m_cacheBuffer, length);
    }

    /// <summary>Called when a tile has been unpacked and its decorations are needed.</summary>
    public virtual void OnAfterTileLoaded(SectorTileT<T> tile) { }

    /// <summary>Called before the nodes of a tile are released.</summary>
    public virtual void OnBeforeTileUnloaded(SectorTileT<T> tile) { }

    public override void Dispose()
    {
        loader?.Dispose();
        loader = null;
        ClearTiles();
        foreach (var sector in m_activeSectors) sector.Unload(save: false);
        sectors = [];
        m_cacheBuffer = [];
    }

    /// <summary>
    /// Creates what is needed to unpack tiles, such as a pool and a buffer. Called as soon as the size of the map is known.
    /// </summary>
    protected abstract void CreateCacheResource(int cachedNodesCount);

    protected virtual BinaryReader Reader(byte[] data, int length) => new(new MemoryStream(data, 0, length));

    /// <summary>
    /// Loads all sectors so that they can be saved in the newest format. The manifest has only one version number for all of them, so each
    /// one has to be read in the old format before the first one is written in the new format.
    /// </summary>
    /// <exception cref="InvalidDataException">A sector file is damaged. No file has been written in this case.</exception>
    void PrepareFormatUpgrade()
    {
        foreach (var sector in sectors)
        {
            try { sector.Reload(forcePrepareAllTiles: true); }
            catch (Exception exception)
            {
                var path = loader?.GetSectorPath(sector.idx);
                throw new InvalidDataException(
                    $"The map can't be brought up to date: its file {path} is damaged: {exception.Message}", exception);
            }
        }
        foreach (var sector in sectors) sector.MarkDirty(true);
        version = new(setting.type);
    }

    void CreateSectors()
    {
        foreach (var tile in m_activeTiles.Values) tile.Dispose();
        m_activeTiles.Clear();
        m_activeSectors.Clear();
        if (config.nodesPerMap <= 0) return;
        sectors = new SectorT<T>[config.sectorsPerMap];
        MathUtils.Random.InitSeed(randomSeed);
        for (var i = 0; i < sectors.Length; i++) sectors[i] = new(this, i, MathUtils.Random.Uint());
        CreateCacheResource(config.nodesPerTile);
    }
}
