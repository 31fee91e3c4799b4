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

    /// <summary>The template could not be had when it was last asked for.</summary>
    bool isMissing;

    /// <summary>The frame in which it was last asked for: nodes ask by the hundred, and each load in vain costs a log entry.</summary>
    int askedIn = -1;

    public bool IsForegroundValid() => !string.IsNullOrEmpty(assetPath);

    /// <summary>The template is in memory, or can't be had: nothing is left to wait for.</summary>
    public bool IsForegroundLoaded() => ResourcesMgr.Instance.GetAsset<GameObject>(assetPath) is not null || !ResourcesMgr.Instance.IsLoading(assetPath);

    /// <summary>Lets the template come into memory.</summary>
    public void LoadForeground()
    {
        if (askedIn == Clock.Frame || ResourcesMgr.Instance.IsLoading(assetPath)) return;
        askedIn = Clock.Frame;
        // until it is there: a load that can't even start is answered by nobody
        isMissing = ResourcesMgr.Instance.GetAsset<GameObject>(assetPath) is null;
        if (isMissing) ResourcesMgr.Instance.LoadAsync<GameObject>(assetPath, template => isMissing = template == null);
    }

    /// <summary>An instance to place; null where there is no template. One that is still on its way is not waited for.</summary>
    public GameObject? GetForeground() =>
        !(isMissing && IsForegroundLoaded()) && ResourcesMgr.Instance.Load<GameObject>(assetPath, autoRef: false) is { } template ? ForegroundLRUMgr.Instance.Get(template, null) : null;

    /// <summary>Keeps the instance for the next node that needs one.</summary>
    public static void ReleaseForeground(GameObject? foreground)
    {
        if (foreground != null) GameObjectLRUMgr.Release(foreground, delay: 0f, moveOutOfCamera: false, reparent: false);
    }
}
