namespace Trelm.Map;

// What scenes and scripts set. Curves over the camera's height are empty until a scene gives them, and then nothing that follows them shows.
public sealed partial class World2D
{
    /// <summary>The camera heights between which the map blends into its thumbnail.</summary>
    public static float thumbnailViewHeightMin, thumbnailViewHeightMax;

    /// <summary>Borders and paths of areas are drawn only while the camera is below these heights.</summary>
    public static float thumbnailAreaBorderHeight, thumbnailAreaPathHeight;

    /// <summary>The component on the same object where the scene names none.</summary>
    public WorldResources? resources;

    /// <summary>The map to begin with.</summary>
    public MapInfo? mapInfo;

    /// <summary>Shines at night.</summary>
    public GameObject? mapCityLight;

    public GlobalMapData? globalMapData;

    public uint randomSeed = 0x372323EF;

    /// <summary>From a node's centre to its edges, on every map.</summary>
    public float gridInnerRadius = 2.5f;

    public Int2 nodesPerChunk = new(8, 8);

    /// <summary>The side of the texture with the heights in view.</summary>
    public int FrustumRTSize = 512;

    /// <summary>How fast the shore dries, up to where it is wet, and what colour it has there.</summary>
    public float wetSpeed = 0.05f, wetHeight = -2f;

    /// <inheritdoc cref="wetSpeed"/>
    public Color wetColor = Color.White;

    /// <summary>Kept for the scripts.</summary>
    [Exposed] public float hiddenAlphaScale = 0.2f, hiddenAlphaTime = 1f;

    public bool enableCustomThumbHeight;

    /// <summary>Take the place of <see cref="thumbnailViewHeightMin"/> and its like.</summary>
    public float customThumbHeightMin = 400f, customThumbHeightMax = 450f;

    /// <summary>The world's bend: a point at view height y is shown at y - (y / distance)² * offset.</summary>
    [Exposed] public bool curvedRenderingEnabled = true;

    /// <inheritdoc cref="curvedRenderingEnabled"/>
    [Exposed] public float curvedDistance = 100f, curvedOffset;

    public float curvedFactor = 1.1f, horizontalCurvedScale = 1f;

    /// <summary>Over the global map's camera: how far the world bends.</summary>
    public Curve globalMapCurve = new();

    /// <summary>Level after level: up to which camera height it holds, which trees are left out from there on, and up to which radius other decorations.</summary>
    public List<Vector3> foregroundLODLevels = [new(100f, 0.5f, 15f), new(200f, 0.77f, 20f), new(300f, 0.85f, 25f), new(350f, 0.95f, 35f)];

    public Curve borderFadeCurve = new(), borderColorScaleCurve = new(), areaPathWidthWeight = new();

    /// <summary>Over time: how bright a village's outline blinks.</summary>
    public Curve borderBlinkCurve = new();

    /// <summary>Over the time of an animation: how far a village has joined, and how its land and its border shine.</summary>
    public Curve unionBorderThreshold = new(), unionAreaMultiplier = new(), unionAreaFade = new(), unionBorderFade = new();
    public bool disableUnionAnim;

    public float borderScale = 40f;
    public int borderRTAlphaSize = 1024;

    public float trenchDisplayHeight = 100f;
    public Curve thumbnailTrenchUVDis = new();

    /// <summary>Of railways, highways and trenches as they are seen from afar.</summary>
    public float thumbnailSpecialPathScale = 2.8867514f;

    public float cityLineBlendSize = 100f, cityLineHightLightFactor = 1f, cityLineDarkFactor = 0.5f, cityLineFlowSpeed = 1.2f, cityLineAlphaSpeed = 0.6f;

    /// <summary>The camera heights between which each level of lines shows.</summary>
    public Vector2[] globalMapCityLineRange = [];
    public bool showCityLine = true;

    /// <summary>Draws the heights in view anew in every frame.</summary>
    public bool forceBakeHeight;
    public bool updateFog = true, useBakedNormal = true;

    public bool showGrid, onlyShowWhiteGrid;
    public bool showTerrain = true, showOcean = true, showBank = true, showBankModel = true, showAreaPath = true, showThumbnailView = true;

    /// <summary>What the scripts let it draw.</summary>
    [Exposed] public bool showThumbnailProsperityLevel, showAreaBorder = true;

    static void Reset()
    {
        (StartMeasuring, CameraFound, BiomeChanged, GlobalMapOffset) = (null, null, null, null);
        (thumbnailViewHeightMin, thumbnailViewHeightMax, thumbnailAreaBorderHeight, thumbnailAreaPathHeight) = (130f, 200f, 300f, 300f);
        (trenchEndTime, trenchVisible) = (-1.0, true);
    }
}
