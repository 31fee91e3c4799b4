namespace Trelm.Map;

/// <summary>A kind of decoration.</summary>
public class ForegroundObject
{
    /// <summary>Of the template that stands on the map; empty for none.</summary>
    public string assetPath = "";

    public int ID;

    /// <summary>For the map tools.</summary>
    public float height;

    /// <inheritdoc cref="height"/>
    public TerrainType terrainType;

    /// <inheritdoc cref="height"/>
    public Vector2 pivot;

    /// <summary>Decides from how high up it is still seen.</summary>
    public float radius;

    /// <inheritdoc cref="height"/>
    public bool canPlaceOnWater;

    /// <summary>It is seen from any height.</summary>
    public bool noLOD;

    public bool IsForegroundValid() => !string.IsNullOrEmpty(assetPath);

    /// <summary>The template is in memory.</summary>
    public bool IsForegroundLoaded() => false;

    /// <summary>Lets the template come into memory.</summary>
    public void LoadForeground() { }

    /// <summary>An instance to place; null where there is no template.</summary>
    public GameObject? GetForeground() => null;

    public void ReleaseForeground(GameObject? foreground) { }
}
