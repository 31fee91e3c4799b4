using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The driver of the world map. So far it holds the settings that others read and write; it draws nothing yet.</summary>
public sealed class World2D : Component
{
    /// <summary>The camera heights between which the map blends into its thumbnail.</summary>
    public static float thumbnailViewHeightMin, thumbnailViewHeightMax;

    /// <summary>Borders and paths of areas are drawn only while the camera is below these heights.</summary>
    public static float thumbnailAreaBorderHeight, thumbnailAreaPathHeight;

    /// <summary>The world's bend: a point at view height y is shown at y - (y / distance)² * offset.</summary>
    public float curvedDistance = 1f, curvedOffset;

    /// <summary>What the scripts let it draw.</summary>
    [Exposed] public bool showThumbnailProsperityLevel, showAreaBorder;

    /// <summary>Lent to whoever asks for points in the fog; the next one who asks overwrites it.</summary>
    public readonly List<AreaFogPoint> cachedFogPoints = new(64);

    int cullingMask = Layers.All;

    /// <summary>The running driver; null before it exists and after it is gone.</summary>
    public static World2D? Instance { get; private set; }

    /// <summary>The city that is shown; null before any is loaded.</summary>
    public SectorManagerInstance? mapInst { get; private set; }

    public BakeFrustumHmap Bakemap { get; } = new();

    /// <summary>Lays out the nodes of all maps. There is no grid yet.</summary>
    public static void InitHexgonMap(int width, int height, float gridInnerRadius) { }

    /// <summary>The tag of villages in the war zone.</summary>
    public static int GetAreaTagIndexOfWarZone() => 4;

    /// <summary>Whether the camera shows the signs that stand in the world.</summary>
    public bool IsEnable3DUI() => (cullingMask & LayerDataMgr.layer3DUI) != 0;

    public void Enable3DUI(bool isEnable)
    {
        if (isEnable) cullingMask |= LayerDataMgr.layer3DUI;
        else cullingMask &= ~LayerDataMgr.layer3DUI;
    }

    /// <summary>A city's map; null where it is not loaded.</summary>
    public SectorManagerInstance? GetMapFromID(int id) => null;

    /// <summary>The map that has a node, or else the one that is shown.</summary>
    public SectorManagerInstance? GetMapFromNode(int x, int y) => mapInst;

    public Int2 GetNodeCoord(uint index) => default;

    /// <summary>The middle of a node on the ground.</summary>
    public Vector2 GetPosition(uint index) => default;

    public void RemoveForest(uint index) { }

    protected override void OnCreated() => Instance = this;

    protected override void OnDestroyed()
    {
        if (Instance == this) Instance = null;
    }
}
