namespace Trelm.Map;

// Settings that scenes and scripts change. Curves over the height of the camera are empty by default, which hides everything that depends
// on them, until a scene sets them.
public sealed partial class World2D
{
    /// <summary>Heights of the camera between which the map fades into its thumbnail, a picture of the whole map.</summary>
    public static float thumbnailViewHeightMin, thumbnailViewHeightMax;

    /// <summary>Heights of the camera below which the borders of territories and the roads are drawn.</summary>
    public static float thumbnailAreaBorderHeight, thumbnailAreaPathHeight;

    /// <summary>The materials of the map. If the scene sets none, the component of this type on the same object is used.</summary>
    public WorldResources? resources;

    /// <summary>The map that is loaded when the world starts.</summary>
    public MapInfo? mapInfo;

    /// <summary>The lights of the city. Scripts switch them with <see cref="EnabelCityLight"/>.</summary>
    public GameObject? mapCityLight;

    public GlobalMapData? globalMapData;

    /// <summary>Start value of the random numbers, so that decorations look the same each time.</summary>
    public uint randomSeed = 0x372323EF;

    /// <summary>Distance from the centre of a node to each of its sides. All maps use the same distance.</summary>
    public float gridInnerRadius = 2.5f;

    /// <summary>Columns and rows of nodes in a chunk. The map is loaded chunk by chunk.</summary>
    public Int2 nodesPerChunk = new(8, 8);

    /// <summary>Width and height in pixels of the height map of the ground in view.</summary>
    public int FrustumRTSize = 512;

    /// <summary>
    /// The wet part of the shore: the speed at which its upper limit sinks while the shore dries, the current height of this limit, and the
    /// colour.
    /// </summary>
    public float wetSpeed = 0.05f, wetHeight = -2f;

    /// <inheritdoc cref="wetSpeed"/>
    public Color wetColor = Color.White;

    /// <summary>Values that only the scripts use.</summary>
    [Exposed] public float hiddenAlphaScale = 0.2f, hiddenAlphaTime = 1f;

    public bool enableCustomThumbHeight;

    /// <summary>
    /// Used instead of <see cref="thumbnailViewHeightMin"/> and <see cref="thumbnailViewHeightMax"/> while
    /// <see cref="enableCustomThumbHeight"/> is set.
    /// </summary>
    public float customThumbHeightMin = 400f, customThumbHeightMax = 450f;

    /// <summary>
    /// Curvature of the world. A point at height y in view space is drawn at y - (y / <c>curvedDistance</c>)² * <c>curvedOffset</c>.
    /// </summary>
    [Exposed] public bool curvedRenderingEnabled = true;

    /// <inheritdoc cref="curvedRenderingEnabled"/>
    [Exposed] public float curvedDistance = 100f, curvedOffset;

    public float curvedFactor = 1.1f, horizontalCurvedScale = 1f;

    /// <summary>Curvature of the global map by the height of its camera. It is used there in place of <see cref="curvedOffset"/>.</summary>
    public Curve globalMapCurve = new();

    /// <summary>
    /// Levels of detail for decorations, from the nearest to the farthest. X is the height of the camera up to which a level is used. Trees
    /// with a value below Y and other decorations with a radius up to Z are hidden from the next level on.
    /// </summary>
    public List<Vector3> foregroundLODLevels = [new(100f, 0.5f, 15f), new(200f, 0.77f, 20f), new(300f, 0.85f, 25f), new(350f, 0.95f, 35f)];

    /// <summary>By the height of the camera: the opacity of borders, the width of their colours, and the width of roads.</summary>
    public Curve borderFadeCurve = new(), borderColorScaleCurve = new(), areaPathWidthWeight = new();

    /// <summary>Brightness of a blinking village's outline over time.</summary>
    public Curve borderBlinkCurve = new();

    /// <summary>
    /// Animation of a village that joins or leaves a territory, over the seconds since its start: how much of the land has changed, then
    /// the brightness and the opacity of the land, and the fade of the old border.
    /// </summary>
    public Curve unionBorderThreshold = new(), unionAreaMultiplier = new(), unionAreaFade = new(), unionBorderFade = new();
    public bool disableUnionAnim;

    /// <summary>Factor for the line width of the borders.</summary>
    public float borderScale = 40f;

    /// <summary>Width and height in pixels of the texture with the opacity of the borders.</summary>
    public int borderRTAlphaSize = 1024;

    /// <summary>Height of the camera from which on trenches are visible.</summary>
    public float trenchDisplayHeight = 100f;

    /// <summary>By the height of the camera: the length after which the pattern of a trench is repeated.</summary>
    public Curve thumbnailTrenchUVDis = new();

    /// <summary>Factor that converts the stored points of railways, highways and trenches to distances on the ground.</summary>
    public float thumbnailSpecialPathScale = 2.8867514f;

    /// <summary>
    /// Lines between cities: the distance in camera height over which they fade, then the brightness of highlighted lines and the opacity
    /// of all others, and the speeds at which highlighted lines flow and blink.
    /// </summary>
    public float cityLineBlendSize = 100f, cityLineHightLightFactor = 1f, cityLineDarkFactor = 0.5f;

    /// <inheritdoc cref="cityLineBlendSize"/>
    public float cityLineFlowSpeed = 1.2f, cityLineAlphaSpeed = 0.6f;

    /// <summary>Lowest and highest camera height at which the lines of each level are visible.</summary>
    public Vector2[] globalMapCityLineRange = [];
    public bool showCityLine = true;

    /// <summary>Redraws the height map in every frame, even if the view has not moved.</summary>
    public bool forceBakeHeight;
    public bool updateFog = true, useBakedNormal = true;

    /// <summary>Shows the outlines of all nodes in view.</summary>
    public bool showGrid;

    /// <summary>Draws all outlines of nodes in white. Otherwise forests and obstacles have colours of their own.</summary>
    public bool onlyShowWhiteGrid;

    /// <summary>Parts of the picture that a scene can switch off.</summary>
    public bool showTerrain = true, showOcean = true, showBank = true, showBankModel = true, showAreaPath = true, showThumbnailView = true;

    /// <summary>Parts of the picture that the scripts switch on and off.</summary>
    [Exposed] public bool showThumbnailProsperityLevel, showAreaBorder = true;

    /// <summary>Sets all static settings and callbacks to their defaults.</summary>
    static void Reset()
    {
        StartMeasuring = null;
        CameraFound = null;
        BiomeChanged = null;
        GlobalMapOffset = null;
        thumbnailViewHeightMin = 130f;
        thumbnailViewHeightMax = 200f;
        thumbnailAreaBorderHeight = 300f;
        thumbnailAreaPathHeight = 300f;
        trenchEndTime = -1.0;
        trenchVisible = true;
    }
}
