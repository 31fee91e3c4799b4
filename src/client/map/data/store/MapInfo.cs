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

    /// <summary>One for the asset itself while it is in use, and one for each place where it lies in the world.</summary>
    public int refCount { get; set; }

    /// <summary>From the map tools' ids of decorations to those of <see cref="foregroundInfo"/>.</summary>
    public Dictionary<int, int> foregroundIDToRuntimeID { get; } = [];

    /// <summary>The nodes in the running game; null while nobody uses the map.</summary>
    public SectorManagerRuntime? mapData => null;

    /// <param name="useBakedNormal">So far the material is the same.</param>
    public Material? GetTerrainMaterial(bool useBakedNormal) => terrainMat;

    public ForegroundInfoRuntime GetForegroundInfoRuntime() => foregroundInfo;

    /// <summary>Loads the map's manifest; nothing happens while the map is in use.</summary>
    public void Init(float innerRadius, bool editorMode, World2D? world) { }

    public void Dispose() { }

    public void BeforeCopy() { }
    public void AfterCopy() { }
}
