using Trelm.Content;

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

    bool isLoading, isMissing;

    public bool IsForegroundValid() => !string.IsNullOrEmpty(assetPath);

    /// <summary>The template is in memory, or can't be had: nothing is left to wait for.</summary>
    public bool IsForegroundLoaded() => isMissing || ResourcesMgr.Instance.GetAsset<GameObject>(assetPath) is not null;

    /// <summary>Lets the template come into memory.</summary>
    public void LoadForeground()
    {
        if (isLoading || IsForegroundLoaded()) return;
        isLoading = true;
        ResourcesMgr.Instance.LoadAsync<GameObject>(assetPath, template => (isLoading, isMissing) = (false, template == null));
    }

    /// <summary>An instance to place; null where there is no template.</summary>
    public GameObject? GetForeground() =>
        !isMissing && ResourcesMgr.Instance.Load<GameObject>(assetPath, autoRef: false) is { } template ? ForegroundLRUMgr.Instance.Get(template, null) : null;

    /// <summary>Keeps the instance for the next node that needs one.</summary>
    public static void ReleaseForeground(GameObject? foreground)
    {
        if (foreground != null) GameObjectLRUMgr.Release(foreground, delay: 0f, moveOutOfCamera: false, reparent: false);
    }
}
