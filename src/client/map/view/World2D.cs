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

    public bool showThumbnailProsperityLevel, showAreaBorder;

    /// <summary>The running driver; null before it exists and after it is gone.</summary>
    public static World2D? Instance { get; private set; }

    protected override void OnCreated() => Instance = this;

    protected override void OnDestroyed()
    {
        if (Instance == this) Instance = null;
    }
}
