using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// The asset of a map, with properties such as its materials and heights. While the map is in use, this object also holds its nodes.
/// </summary>
public sealed class MapInfo : EngineObject, ISerialised, IDisposable
{
    /// <summary>Extension of the folder with a map's files.</summary>
    public const string MAPDATA_PATH_EXT = ".tdata";

    /// <summary>Names of the folder and the file that only the map editor uses.</summary>
    public const string EDITOR_FOLDER = "Editor", EDITOR_FILENAME = "Editor.asset";

    public const int DefaultNodesPerTileX = 100, DefaultNodesPerTileY = 100;
    public const int DefaultNodesPerTile = DefaultNodesPerTileX * DefaultNodesPerTileY;

    /// <summary>Material of the ground.</summary>
    public Material? terrainMat;

    /// <summary>Material of the thumbnail, a picture of the whole map that replaces the ground when the camera is high.</summary>
    public Material? terrainThumbMat;

    /// <summary>Material of the ocean. If it is null, the world's default material is used.</summary>
    public Material? oceanMat;

    /// <summary>Height of the land.</summary>
    public float landHeight = 1f;

    /// <summary>Height of the ocean's surface between two waves, when it is lowest.</summary>
    public float oceanHeight = -2f;

    /// <summary>Height of the ocean's surface at the top of a wave.</summary>
    public float waveHeight = -1.7f;

    /// <summary>Speed at which the ocean rises and falls. A value of 1 gives one wave in 2π seconds.</summary>
    public float waveSpeed = 1f;

    /// <summary>Path of this asset. The paths of the map's other files are derived from it.</summary>
    public string? mapAssetPath;

    /// <summary>Picture of the land of the whole map, from which <see cref="BakeFrustumHmap"/> draws the height map.</summary>
    public Texture2D? thumbDMap;

    /// <summary>Picture of the whole map that shows the prosperity of each region.</summary>
    public Texture2D? prosperityLevelMap;

    /// <summary>Number of different levels in <see cref="prosperityLevelMap"/>.</summary>
    public int prosperityLevels = 6;
    public BiomeType biomeType = BiomeType.Grassland;

    /// <summary>The kinds of decorations that are used on this map.</summary>
    public ForegroundInfoRuntime foregroundInfo = new();

    /// <summary>The trenches of the map, which are drawn as lines.</summary>
    public List<MapLines> trenchLines = [];

    /// <summary>Size of the map in nodes.</summary>
    public Int2 nodePerMap = Int2.One;

    /// <summary>Version of the map's data. The server gets the same number, so that it can compare the versions.</summary>
    public int dataVersion;

    /// <summary>Size in bytes of the largest tile after decompression. If it is 0 or less, the size is estimated.</summary>
    public int cacheBufferSize;

    /// <summary>Resources for roads and tracks that fit the ground of this map.</summary>
    public BiomeBasedResources? biomeBaseData;

    /// <summary>The nodes of the map, either for the running game or for the map editor. Null while the map is not in use.</summary>
    SectorManager? m_mapData;

    /// <summary>True when <see cref="LoadAll"/> has loaded all nodes.</summary>
    bool m_isLoadedAll;

    /// <summary>Number of users: one for the asset itself while it is in use, plus one for each instance of the map in the world.</summary>
    public int refCount { get; set; }

    /// <summary>Converts the ids of decorations in the map editor to their ids in <see cref="foregroundInfo"/>.</summary>
    public Dictionary<int, int> foregroundIDToRuntimeID { get; } = [];

    public bool isNewlyCreated { get; set; } = true;

    /// <summary>The nodes of the map in the running game, or null while the map is not in use.</summary>
    public SectorManagerRuntime? mapData => m_mapData as SectorManagerRuntime;

    /// <summary>The nodes of the map in the map editor, or null while the map is not in use there.</summary>
    public SectorManagerEditor? mapDataEditor => m_mapData as SectorManagerEditor;

    /// <summary>Returns the material of the ground, or null if the map has none.</summary>
    /// <param name="useBakedNormal">Has no effect so far.</param>
    public Material? GetTerrainMaterial(bool useBakedNormal) => terrainMat;

    public ForegroundInfoRuntime GetForegroundInfoRuntime() => foregroundInfo;

    /// <summary>Returns the folder with the files that the game reads for a map.</summary>
    public static string GetFolderPath(string assetPath) => Path.ChangeExtension(assetPath, MAPDATA_PATH_EXT);

    /// <summary>Gets the paths of the map editor's folder and file for a map.</summary>
    public static void GetEditorPath(string assetPath, out string editorFolder, out string editorFilePath)
    {
        editorFolder = $"{GetFolderPath(assetPath)}/{EDITOR_FOLDER}";
        editorFilePath = $"{editorFolder}/{EDITOR_FILENAME}";
    }

    /// <summary>Loads the map's manifest, so that its nodes can be used. Logs an error and returns false if the map is damaged.</summary>
    /// <param name="innerRadius">Distance from the centre of a node to each of its sides.</param>
    /// <param name="editorMode">True to open the map in the map editor, which has its own files.</param>
    /// <param name="world">The world that shows the map's decorations, or null if only the nodes are needed.</param>
    public bool Init(float innerRadius, bool editorMode, World2D? world)
    {
        if (m_mapData is not null) return true;
        // Assets are found by their lower-case path. The map editor reads its files from the disk, where upper and lower case matter.
        if (!editorMode) mapAssetPath = mapAssetPath?.ToLowerInvariant();
        try
        {
            // Heights are converted to fractions of the distance between ocean and land, so this distance must not be 0.
            if (landHeight == oceanHeight)
                throw new InvalidDataException($"The map {mapAssetPath} has the same height for land and ocean.");
            if (editorMode) Load(new SectorManagerEditor(this), EditorFolder, innerRadius);
            else Load(new SectorManagerRuntime(this, world), GetFolderPath(mapAssetPath ?? ""), innerRadius);
        }
        catch (InvalidDataException exception)
        {
            DebugUtil.LogE(exception.Message);
            return false;
        }
        // The asset itself counts as the first user.
        refCount = 1;
        if (!editorMode) CheckMissingPrefab();
        return true;
    }

    /// <summary>Loads all nodes of the map.</summary>
    /// <param name="editor">Not used. <see cref="Init"/> or <see cref="Create"/> has already decided for whom the nodes are loaded.</param>
    public void LoadAll(bool editor)
    {
        if (m_isLoadedAll || m_mapData is not { } data) return;
        m_isLoadedAll = true;
        data.LoadAll();
    }

    /// <summary>Calls <see cref="Init"/> and then loads all nodes. Returns false if the map is damaged.</summary>
    public bool InitAndLoadAll(float innerRadius, bool editor)
    {
        if (!Init(innerRadius, editor, world: null)) return false;
        LoadAll(editor);
        return true;
    }

    /// <summary>
    /// Creates a map with blank nodes for the map editor. If the map has a path, also creates an empty folder for its files.
    /// </summary>
    public void Create(int width, int height, int nodesPerTileX, int nodesPerTileY, int tilesPerSectorX, int tilesPerSectorY)
    {
        var data = mapDataEditor ?? new SectorManagerEditor(this);
        m_mapData = data;
        // This only sets the paths of the map's files. No file is read.
        data.loader?.Load(mapAssetPath, EditorFolder);
        // Any 32-bit number can be the seed. The lower limit has no special meaning.
        var seed = (uint)RandomSource.Range(min: 65536f, max: 4294967296f);
        // With this inner radius, hexagons have an outer radius of 1.
        const float InnerRadius = Hexagon.Sqrt3h;
        data.Create(
            width, height, nodesPerTileX, nodesPerTileY, tilesPerSectorX, tilesPerSectorY, seed, InnerRadius, createFolder: true);
        nodePerMap = new(data.MapWidth, data.MapHeight);
        isNewlyCreated = true;
    }

    /// <summary>Releases the nodes. <see cref="Init"/> can load them again later.</summary>
    public void Dispose()
    {
        m_mapData?.Dispose();
        m_mapData = null;
        m_isLoadedAll = false;
    }

    public void BeforeCopy() => mapAssetPath = mapAssetPath?.ToLowerInvariant();
    public void AfterCopy() { }

    /// <summary>Path of the folder with the map editor's files.</summary>
    string EditorFolder
    {
        get
        {
            GetEditorPath(mapAssetPath ?? "", out var folder, out _);
            return folder;
        }
    }

    /// <summary>Loads the manifest, and keeps the sector manager only if this succeeds.</summary>
    void Load<T>(SectorManagerT<T> data, string folder, float innerRadius) where T : struct, INode<T>
    {
        data.Load(mapAssetPath, folder, innerRadius);
        m_mapData = data;
    }

    /// <summary>Logs and removes the kinds of decorations without a template, because nothing can be shown for them.</summary>
    void CheckMissingPrefab()
    {
        foreach (var (id, entry) in foregroundInfo.foregrounds)
        {
            if (entry.IsForegroundValid()) continue;
            DebugUtil.LogE($"Missing Foreground. Map: {Path.GetFileName(mapAssetPath)} ID: {entry.ID} Path: {entry.assetPath}.");
            // A dictionary allows removing entries during the loop.
            foregroundInfo.foregrounds.Remove(id);
        }
    }
}
