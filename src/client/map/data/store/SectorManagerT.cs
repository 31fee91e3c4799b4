using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Keeps a map's nodes: sectors come from files, tiles of them are unpacked while they are needed.</summary>
public abstract partial class SectorManagerT<T> : SectorManager where T : struct, INode<T>
{
    static readonly GzipUnpacker unpacker = new();

    SectorT<T>[] sectors = [];

    /// <summary>Where arrays of nodes come from; without one, each is made anew.</summary>
    protected ObjectArrayPoolT<T>? m_nodesPool;

    /// <summary>Tiles are unpacked into it one after another.</summary>
    protected byte[] m_cacheBuffer = [];

    protected SectorManagerT(MapInfo? mInfo) => mapInfo = mInfo;

    /// <summary>A save has changed some file.</summary>
    public bool isDirty { get; set; }

    /// <summary>Changes are kept when a tile goes.</summary>
    public virtual bool isEditable => false;

    /// <summary>The bytes of the largest tile that was packed, rounded up; setting less changes nothing.</summary>
    public int CacheBufferSize { get; set => field = Math.Max(field, MathUtils.CeilOf(value, 128)); }

    /// <summary>Makes an empty map.</summary>
    /// <param name="createFolder">Makes an empty folder for its files, too.</param>
    public void Create(int w, int h, int tileX, int tileY, int sectorX, int sectorY, uint seed, float innerRadius, bool createFolder)
    {
        if (createFolder) loader?.CreateFolders();
        config.InitConfig(w, h, tileX, tileY, sectorX, sectorY);
        InitHexagonMap(innerRadius);
        randomSeed = seed;
        CreateSectors();
    }

    /// <summary>Reads the manifest. Sectors come when they are needed.</summary>
    /// <exception cref="InvalidDataException">The manifest is damaged.</exception>
    public void Load(string? assetPath, string dataFolder, float innerRadius)
    {
        loader?.Load(assetPath, dataFolder);
        LoadManifest();
        Create(config.nodesPerMapX, config.nodesPerMapY, config.nodesPerTileX, config.nodesPerTileY, config.tilesPerSectorX, config.tilesPerSectorY,
            randomSeed, innerRadius, createFolder: false);
    }

    /// <summary>Writes what has changed; true where that has changed a file.</summary>
    public bool Save()
    {
        if (version.isTerrainUpgrade) BringUpToDate();
        foreach (var sector in sectors) sector.Save();
        SaveManifest(loader);
        version = new(setting.type);
        var hasChanged = isDirty;
        isDirty = false;
        return hasChanged;
    }

    /// <summary>Null outside the map.</summary>
    public SectorT<T>? GetSector(int idx) => (uint)idx < (uint)sectors.Length ? sectors[idx] : null;

    /// <inheritdoc cref="GetSector(int)"/>
    public SectorT<T>? GetSector(int x, int y) => GetSector(config.GetSectorIndex(x, y));

    public void LoadSector(int idx) => sectors[idx].Reload(forcePrepareAllTiles: false);
    public void SaveSector(int idx) => sectors[idx].Save();

    public ArrayWrapper<T> GetNodes() => m_nodesPool?.Get() ?? new(config.nodesPerTile);
    public void ReleaseNodes(ArrayWrapper<T> nodes) => m_nodesPool?.Release(nodes);

    /// <summary>Reads a packed block, up to the next call.</summary>
    public BinaryReader Unpack(ReadOnlySpan<byte> packed)
    {
        var length = unpacker.Unpack(packed, ref m_cacheBuffer);
        return Reader(m_cacheBuffer, length);
    }

    /// <summary>A tile's nodes have become readable.</summary>
    public virtual void OnAfterTileLoaded(SectorTileT<T> tile) { }

    /// <summary>A tile's nodes are about to go.</summary>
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

    /// <summary>The map's sizes are known: makes what its tiles need.</summary>
    protected abstract void CreateCacheResource(int cachedNodesCount);

    protected virtual BinaryReader Reader(byte[] data, int length) => new(new MemoryStream(data, 0, length));

    /// <summary>The manifest has one version for all sectors: they must be read by the old one before any is written by the new one.</summary>
    /// <exception cref="InvalidDataException">One is damaged, and none was written.</exception>
    void BringUpToDate()
    {
        foreach (var sector in sectors)
            try { sector.Reload(forcePrepareAllTiles: true); }
            catch (Exception exception)
            {
                throw new InvalidDataException($"The map can't be brought up to date: its file {loader?.GetSectorPath(sector.idx)} is damaged: {exception.Message}", exception);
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
