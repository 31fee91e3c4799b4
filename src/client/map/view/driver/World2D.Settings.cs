namespace Trelm.Map;

// Settings that scenes and scripts change. Curves over the height of the camera are empty by default, which hides everything that depends
// on them, until a scene sets them.
public sealed partial class World2D
{
    /// <summary>Heights of the camera between which the map fades into its thumbnail, a picture of the whole map.</summary>
    public static float thumbnailViewHeightMin, thumbnailViewHeightMax;

    /// <summary>Height of the camera below which the borders of territories are drawn.</summary>
    public static float thumbnailAreaBorderHeight;

    /// <summary>Height of the camera below which the roads are drawn.</summary>
    public static float thumbnailAreaPathHeight;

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

    /// <summary>Speed at which <see cref="wetHeight"/> sinks while the shore dries, in units per second.</summary>
    public float wetSpeed = 0.05f;

    /// <summary>Height up to which the shore is wet at the moment.</summary>
    public float wetHeight = -2f;

    /// <summary>Colour of the wet part of the shore.</summary>
    public Color wetColor = Color.White;

    /// <summary>Two numbers that are kept for the scripts, which alone know their meaning. The client itself does not use them.</summary>
    [Exposed] public float hiddenAlphaScale = 0.2f, hiddenAlphaTime = 1f;

    public bool enableCustomThumbHeight;

    /// <summary>
    /// Used instead of <see cref="thumbnailViewHeightMin"/> and <see cref="thumbnailViewHeightMax"/> while
    /// <see cref="enableCustomThumbHeight"/> is set.
    /// </summary>
    public float customThumbHeightMin = 400f, customThumbHeightMax = 450f;

    /// <summary>True when the world is drawn with a curvature (see <see cref="curvedDistance"/>).</summary>
    [Exposed] public bool curvedRenderingEnabled = true;

    /// <summary>
    /// Curvature of the world. A point at height y in view space is drawn at y - (y / <c>curvedDistance</c>)² * <c>curvedOffset</c>.
    /// </summary>
    [Exposed] public float curvedDistance = 100f, curvedOffset;

    /// <summary>
    /// Vertical compression of the curved global map on the screen. With 1.1, a height of 110 pixels shrinks to 100. The curvature also
    /// lowers distant points, which is not part of this factor. Used by <see cref="CalculateOriginScreenY"/>.
    /// </summary>
    public float curvedFactor = 1.1f;

    /// <summary>
    /// Passed to the shaders as the second value of <see cref="MapShader.CurvedParam"/> while the global map is shown. The current shaders
    /// do not use it.
    /// </summary>
    public float horizontalCurvedScale = 1f;

    /// <summary>Curvature of the global map by the height of its camera. It is used there in place of <see cref="curvedOffset"/>.</summary>
    public Curve globalMapCurve = new();

    /// <summary>
    /// Limits for the decorations that are drawn, from low to high cameras. When the camera is higher than X, two kinds of decorations are
    /// hidden: trees whose random value is below Y (see <see cref="GetTreeLODLevel"/>), and other decorations with a radius up to Z.
    /// </summary>
    public List<Vector3> foregroundLODLevels = [new(100f, 0.5f, 15f), new(200f, 0.77f, 20f), new(300f, 0.85f, 25f), new(350f, 0.95f, 35f)];

    /// <summary>Opacity of the borders of territories, by the height of the camera.</summary>
    public Curve borderFadeCurve = new();

    /// <summary>Factor for the width of the coloured lines in the borders of territories, by the height of the camera.</summary>
    public Curve borderColorScaleCurve = new();

    /// <summary>Factor for the width of roads, by the height of the camera.</summary>
    public Curve areaPathWidthWeight = new();

    /// <summary>Brightness of a blinking village's outline over time.</summary>
    public Curve borderBlinkCurve = new();

    /// <summary>
    /// Animation of a village that joins or leaves a territory: the part of its land that has changed, from 0 to 1, by the seconds since
    /// the start. The animation is as long as this curve.
    /// </summary>
    public Curve unionBorderThreshold = new();

    /// <summary>
    /// Brightness of the land of a village that joins or leaves a territory, by the seconds since the start of the animation.
    /// </summary>
    public Curve unionAreaMultiplier = new();

    /// <summary>
    /// Opacity of the land of a village that joins or leaves a territory, by the seconds since the start of the animation.
    /// </summary>
    public Curve unionAreaFade = new();

    /// <summary>
    /// Fade of the old border when a village joins or leaves a territory, by the seconds since the start of the animation. The current
    /// shaders do not use it.
    /// </summary>
    public Curve unionBorderFade = new();

    /// <summary>Stops the animations of villages that join or leave a territory, so that they stay as they are.</summary>
    public bool disableUnionAnim;

    /// <summary>
    /// Factor that converts the line widths in the materials of the borders to pixels. This applies to a texture of 2048 x 2048 pixels that
    /// covers the view. In a smaller texture, the lines are thinner in proportion.
    /// </summary>
    public float borderScale = 40f;

    /// <summary>Width and height in pixels of the texture with the opacity of the borders.</summary>
    public int borderRTAlphaSize = 1024;

    /// <summary>Trenches are visible while the camera is at least at this height.</summary>
    public float trenchDisplayHeight = 100f;

    /// <summary>Length after which the pattern of a trench is repeated, by the height of the camera.</summary>
    public Curve thumbnailTrenchUVDis = new();

    /// <summary>
    /// Outer radius of a node. The points of railways, highways and trenches are stored in this unit, so they are multiplied by it.
    /// </summary>
    public float thumbnailSpecialPathScale = 2.8867514f;

    /// <summary>
    /// Distance from the lowest or highest camera height in <see cref="globalMapCityLineRange"/> over which the lines between cities fade.
    /// </summary>
    public float cityLineBlendSize = 100f;

    /// <summary>Brightness of highlighted lines between cities.</summary>
    public float cityLineHightLightFactor = 1f;

    /// <summary>Factor for the opacity of all other lines between cities while some lines are highlighted.</summary>
    public float cityLineDarkFactor = 0.5f;

    /// <summary>Number of arrows that pass a point of a highlighted line in one second. The arrows flow along the line.</summary>
    public float cityLineFlowSpeed = 1.2f;

    /// <summary>Speed at which newly highlighted lines change their colour. The change takes half a second divided by this value.</summary>
    public float cityLineAlphaSpeed = 0.6f;

    /// <summary>
    /// Lowest (x) and highest (y) camera height at which the lines between cities are visible, with one entry for each material.
    /// </summary>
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

    /// <summary>
    /// Colours the thumbnail, which replaces the terrain when the camera is high, by the prosperity of the land. Scripts switch this on and
    /// off.
    /// </summary>
    [Exposed] public bool showThumbnailProsperityLevel;

    /// <summary>Shows the borders of the areas, unless the camera is too high. Scripts switch this on and off.</summary>
    [Exposed] public bool showAreaBorder = true;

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
        // This end time is over already, so the next update hides the trenches until the scripts set another one.
        trenchEndTime = -1.0;
        trenchVisible = true;
    }
}
