using Trelm.Content;

namespace Trelm.Map;

/// <summary>
/// A kind of decoration, such as a certain tree or mountain, that can stand on the nodes of a map. The code calls decorations "foreground".
/// </summary>
public class ForegroundObject
{
    /// <summary>Path of the template from which the decoration is created. Empty if there is none.</summary>
    public string assetPath = "";

    public int ID;

    /// <summary>Height of the decoration. Only the map editor uses this value.</summary>
    public float height;

    /// <summary>Terrain of the decoration. Only the map editor uses this value.</summary>
    public TerrainType terrainType;

    /// <summary>Pivot of the decoration. Only the map editor uses this value.</summary>
    public Vector2 pivot;

    /// <summary>Radius of the decoration. Decorations with a larger radius are visible from higher up.</summary>
    public float radius;

    /// <summary>True when the decoration can stand on water. Only the map editor uses this value.</summary>
    public bool canPlaceOnWater;

    /// <summary>True when the decoration is visible at every height of the camera.</summary>
    public bool noLOD;

    /// <summary>True when the template was not available at the last request.</summary>
    bool isMissing;

    /// <summary>
    /// Frame of the last request for the template. Only one request is made per frame, because hundreds of nodes ask for the same template
    /// and each failed request is logged.
    /// </summary>
    int lastRequestFrame = -1;

    /// <summary>Returns true when the decoration has a template.</summary>
    public bool IsForegroundValid() => !string.IsNullOrEmpty(assetPath);

    /// <summary>Returns true when there is nothing to wait for: the template is in memory, or it is not being loaded.</summary>
    public bool IsForegroundLoaded() =>
        ResourcesMgr.Instance.GetAsset<GameObject>(assetPath) is not null || !ResourcesMgr.Instance.IsLoading(assetPath);

    /// <summary>
    /// Starts to load the template in the background. Does nothing if it is being loaded or was already requested in this frame.
    /// </summary>
    public void LoadForeground()
    {
        if (lastRequestFrame == Clock.Frame || ResourcesMgr.Instance.IsLoading(assetPath)) return;
        lastRequestFrame = Clock.Frame;
        // Assume that the template is missing until it arrives, because the callback is not called if the load cannot even start.
        isMissing = ResourcesMgr.Instance.GetAsset<GameObject>(assetPath) is null;
        if (isMissing) ResourcesMgr.Instance.LoadAsync<GameObject>(assetPath, template => isMissing = template == null);
    }

    /// <summary>
    /// Returns a decoration from the pool to place on the map, or null if its template is missing. A template that is still being loaded in
    /// the background is loaded at once.
    /// </summary>
    public GameObject? GetForeground()
    {
        var hasLoadFailed = isMissing && IsForegroundLoaded();
        if (hasLoadFailed) return null;
        var template = ResourcesMgr.Instance.Load<GameObject>(assetPath, autoRef: false);
        return template is null ? null : ForegroundLRUMgr.Instance.Get(template, parent: null);
    }

    /// <summary>Returns a decoration to the pool, from which the next node can use it.</summary>
    public static void ReleaseForeground(GameObject? foreground)
    {
        if (foreground != null) GameObjectLRUMgr.Release(foreground, delay: 0f, moveOutOfCamera: false, reparent: false);
    }
}
