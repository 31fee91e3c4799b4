using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>What a map looks like and how high it is; it owns the map's nodes while somebody uses them.</summary>
public sealed class MapInfo : EngineObject, ISerialised, IDisposable
{
    public const string MAPDATA_PATH_EXT = ".tdata", EDITOR_FOLDER = "Editor", EDITOR_FILENAME = "Editor.asset";

    public const int DefaultNodesPerTileX = 100, DefaultNodesPerTileY = 100, DefaultNodesPerTile = DefaultNodesPerTileX * DefaultNodesPerTileY;

    /// <summary>The ground from near, and from afar.</summary>
    public Material? terrainMat, terrainThumbMat;

    /// <summary>The world has one of its own for maps without.</summary>
    public Material? oceanMat;

    public float landHeight = 1f, oceanHeight = -2f;

    /// <summary>Up to where the ocean rises, and how fast.</summary>
    public float waveHeight = -1.7f, waveSpeed = 1f;

    /// <summary>The map's own path, from which that of its files follows.</summary>
    public string? mapAssetPath;

    /// <summary>The land of the whole map, for the bake of the heights.</summary>
    public Texture2D? thumbDMap;

    public Texture2D? prosperityLevelMap;
    public int prosperityLevels = 6;
    public BiomeType biomeType = BiomeType.Grassland;

    /// <summary>The decorations that stand on this map's nodes.</summary>
    public ForegroundInfoRuntime foregroundInfo = new();

    public List<MapLines> trenchLines = [];

    /// <summary>The map's size in nodes.</summary>
    public Int2 nodePerMap = Int2.One;

    /// <summary>The server compares it.</summary>
    public int dataVersion;

    /// <summary>The bytes of the largest tile when unpacked; up to 0 for a guess.</summary>
    public int cacheBufferSize;

    /// <summary>Roads and tracks on this map's ground.</summary>
    public BiomeBasedResources? biomeBaseData;

    SectorManager? m_mapData;
    bool m_isLoadedAll;

    /// <summary>One for the asset itself while it is in use, and one for each place where it lies in the world.</summary>
    public int refCount { get; set; }

    /// <summary>From the map tools' ids of decorations to those of <see cref="foregroundInfo"/>.</summary>
    public Dictionary<int, int> foregroundIDToRuntimeID { get; } = [];

    public bool isNewlyCreated { get; set; } = true;

    /// <summary>The nodes in the running game; null while nobody uses the map.</summary>
    public SectorManagerRuntime? mapData => m_mapData as SectorManagerRuntime;

    /// <summary>The nodes for the map tools.</summary>
    public SectorManagerEditor? mapDataEditor => m_mapData as SectorManagerEditor;

    /// <param name="useBakedNormal">So far the material is the same.</param>
    public Material? GetTerrainMaterial(bool useBakedNormal) => terrainMat;

    public ForegroundInfoRuntime GetForegroundInfoRuntime() => foregroundInfo;

    /// <summary>Where the game finds a map's files.</summary>
    public static string GetFolderPath(string assetPath) => Path.ChangeExtension(assetPath, MAPDATA_PATH_EXT);

    /// <summary>Where the map tools keep theirs.</summary>
    public static void GetEditorPath(string assetPath, out string editorFolder, out string editorFilePath)
    {
        editorFolder = $"{GetFolderPath(assetPath)}/{EDITOR_FOLDER}";
        editorFilePath = $"{editorFolder}/{EDITOR_FILENAME}";
    }

    /// <summary>Takes the map into use: reads its manifest. False, and an entry in the log, where the map is damaged.</summary>
    /// <param name="editorMode">For the map tools.</param>
    /// <param name="world">Shows the large decorations.</param>
    public bool Init(float innerRadius, bool editorMode, World2D? world)
    {
        if (m_mapData is not null) return true;
        // assets are known by small letters; on the disk the tools' files have the names that they were given
        if (!editorMode) mapAssetPath = mapAssetPath?.ToLowerInvariant();
        try
        {
            // heights are told as shares of the way between the two
            if (landHeight == oceanHeight) throw new InvalidDataException($"The map {mapAssetPath} has its land as high as its ocean.");
            if (editorMode) Load(new SectorManagerEditor(this), EditorFolder, innerRadius);
            else Load(new SectorManagerRuntime(this, world), GetFolderPath(mapAssetPath ?? ""), innerRadius);
        }
        catch (InvalidDataException exception)
        {
            DebugUtil.LogE(exception.Message);
            return false;
        }
        refCount = 1;
        if (!editorMode) CheckMissingPrefab();
        return true;
    }

    /// <summary>Brings all nodes into memory.</summary>
    public void LoadAll(bool editor)
    {
        if (m_isLoadedAll || m_mapData is not { } data) return;
        m_isLoadedAll = true;
        data.LoadAll();
    }

    /// <inheritdoc cref="Init"/>
    public bool InitAndLoadAll(float innerRadius, bool editor)
    {
        if (!Init(innerRadius, editor, null)) return false;
        LoadAll(editor);
        return true;
    }

    /// <summary>Makes an empty map for the map tools, and empty folders for its files once the map has a path.</summary>
    public void Create(int width, int height, int nodesPerTileX, int nodesPerTileY, int tilesPerSectorX, int tilesPerSectorY)
    {
        var data = mapDataEditor ?? new SectorManagerEditor(this);
        m_mapData = data;
        data.loader?.Load(mapAssetPath, EditorFolder);
        var seed = (uint)RandomSource.Range(65536f, 4294967296f);
        data.Create(width, height, nodesPerTileX, nodesPerTileY, tilesPerSectorX, tilesPerSectorY, seed, Hexagon.Sqrt3h, createFolder: true);
        nodePerMap = new(data.MapWidth, data.MapHeight);
        isNewlyCreated = true;
    }

    /// <summary>Lets the nodes go; the map can be taken into use again.</summary>
    public void Dispose()
    {
        m_mapData?.Dispose();
        m_mapData = null;
        m_isLoadedAll = false;
    }

    public void BeforeCopy() => mapAssetPath = mapAssetPath?.ToLowerInvariant();
    public void AfterCopy() { }

    string EditorFolder
    {
        get
        {
            GetEditorPath(mapAssetPath ?? "", out var folder, out _);
            return folder;
        }
    }

    void Load<T>(SectorManagerT<T> data, string folder, float innerRadius) where T : struct, INode<T>
    {
        data.Load(mapAssetPath, folder, innerRadius);
        m_mapData = data;
    }

    /// <summary>Nothing can stand on the map by an entry without a template.</summary>
    void CheckMissingPrefab()
    {
        foreach (var (id, entry) in foregroundInfo.foregrounds)
        {
            if (entry.IsForegroundValid()) continue;
            DebugUtil.LogE($"Missing Foreground. Map: {Path.GetFileName(mapAssetPath)} ID: {entry.ID} Path: {entry.assetPath}.");
            foregroundInfo.foregrounds.Remove(id);
        }
    }
}
