using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Stores the nodes of a map. Sectors are loaded from files, and their tiles are unpacked while they are needed.</summary>
public abstract partial class SectorManagerT<T> : SectorManager where T : struct, INode<T>
{
    /// <summary>The estimated size of <see cref="m_cacheBuffer"/> is rounded up to a multiple of this number of bytes.</summary>
    protected const int BufferStep = 4096;

    static readonly GzipUnpacker unpacker = new();

    /// <summary>All sectors of the map, row by row. They stay in this array when they are unloaded.</summary>
    SectorT<T>[] sectors = [];

    /// <summary>Pool of node arrays for the unpacked tiles. If it is null, a new array is allocated for each tile.</summary>
    protected ObjectArrayPoolT<T>? m_nodesPool;

    /// <summary>Buffer into which tiles are decompressed one after another.</summary>
    protected byte[] m_cacheBuffer = [];

    protected SectorManagerT(MapInfo? mInfo) => mapInfo = mInfo;

    /// <summary>
    /// True when saving has changed a file. <see cref="Save"/> returns and resets this value. Despite its name, it does not mean that there
    /// are unsaved changes.
    /// </summary>
    public bool isDirty { get; set; }

    /// <summary>True when changed nodes are kept after their tile is released.</summary>
    public virtual bool isEditable => false;

    /// <summary>Size in bytes of the largest saved tile before compression, rounded up. Setting a smaller value has no effect.</summary>
    public int CacheBufferSize { get; set => field = Math.Max(field, MathUtils.CeilOf(value, 128)); }

    /// <summary>Creates a map with blank nodes.</summary>
    /// <param name="w">Width of the map in nodes.</param>
    /// <param name="h">Height of the map in nodes.</param>
    /// <param name="tileX">Width of a tile in nodes.</param>
    /// <param name="tileY">Height of a tile in nodes.</param>
    /// <param name="sectorX">Width of a sector in tiles.</param>
    /// <param name="sectorY">Height of a sector in tiles.</param>
    /// <param name="seed">Seed for everything that is random on the map.</param>
    /// <param name="innerRadius">Distance from the centre of a node to each of its sides.</param>
    /// <param name="createFolder">True to create an empty folder for the sector files, too.</param>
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
        // All files have the newest format now.
        version = new(setting.type);
        // The calls above have set isDirty if a file has changed.
        var hasChangedFile = isDirty;
        isDirty = false;
        return hasChangedFile;
    }

    /// <summary>Returns a sector, or null outside the map.</summary>
    public SectorT<T>? GetSector(int idx) => (uint)idx < (uint)sectors.Length ? sectors[idx] : null;

    /// <inheritdoc cref="GetSector(int)"/>
    public SectorT<T>? GetSector(int x, int y) => GetSector(config.GetSectorIndex(x, y));

    public void LoadSector(int idx) => sectors[idx].Reload(forcePrepareAllTiles: false);
    public void SaveSector(int idx) => sectors[idx].Save();

    /// <summary>Returns an array for the nodes of a tile, from the pool if there is one.</summary>
    public ArrayWrapper<T> GetNodes() => m_nodesPool?.Get() ?? new(config.nodesPerTile);

    /// <summary>Returns an array of nodes to the pool.</summary>
    public void ReleaseNodes(ArrayWrapper<T> nodes) => m_nodesPool?.Release(nodes);

    /// <summary>Decompresses a block. The returned reader is valid until the next call.</summary>
    public BinaryReader Unpack(ReadOnlySpan<byte> packed)
    {
        var length = unpacker.Unpack(packed, ref m_cacheBuffer);
        return Reader(m_cacheBuffer, length);
    }

    /// <summary>Prepares the decorations of a tile. This is called after the tile was unpacked.</summary>
    public virtual void OnAfterTileLoaded(SectorTileT<T> tile) { }

    /// <summary>Removes the decorations of a tile. This is called before the nodes of the tile are released.</summary>
    public virtual void OnBeforeTileUnloaded(SectorTileT<T> tile) { }

    /// <summary>Releases all sectors without saving them.</summary>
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
    /// Creates what is needed to unpack tiles, such as a pool and a buffer. This is called as soon as the size of the map is known.
    /// </summary>
    /// <param name="cachedNodesCount">Number of nodes in a tile.</param>
    protected abstract void CreateCacheResource(int cachedNodesCount);

    /// <summary>Returns a reader for the first bytes of an array.</summary>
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
                    $"The map can't be saved in the newest format, because its file {path} is damaged: {exception.Message}", exception);
            }
        }
        foreach (var sector in sectors) sector.MarkDirty(true);
        // A new version object contains the newest version numbers.
        version = new(setting.type);
    }

    /// <summary>
    /// Creates the sectors, which are not loaded yet. Each gets a random seed of its own that depends only on the seed of the map.
    /// </summary>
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
