using Trelm.Battle;

namespace Trelm.UI;

/// <summary>
/// Updates the signs above the map in every frame: which of them is in front, how the signs of neighbouring troops share the space, and how
/// large objects are at the current height of the camera.
/// </summary>
[Exposed]
public sealed partial class HeadBarUpdateManager : Component
{
    /// <summary>
    /// The scale of all objects of one template at two heights of the camera. Between these heights the scale is interpolated.
    /// </summary>
    [Exposed]
    public sealed class ZoomScaleInfo
    {
        public string PrefabKey = "";
        public int LowHeight, HighHeight;
        public float LowScale, HighScale;
    }

    /// <summary>The scales of the objects of each template, by the template's key.</summary>
    readonly Dictionary<string, ZoomScaleInfo> m_MinimapIconInfoDic = [];

    /// <summary>The signs of moving troops. Their depth and position are updated in every frame.</summary>
    readonly TroopHeadBarRootList m_TroopHeadBarRootList = new();

    readonly TroopSignSpacing spacing = new();

    /// <summary>The other signs that move, and whose depth is therefore updated in every frame.</summary>
    readonly HeadBarDepthList m_HeadBarDepthList = new();

    /// <summary>The objects that are scaled with the camera's height, by the key of their template.</summary>
    readonly Dictionary<string, ZoomScaleObjList> m_ZoomScaleDic = [];

    static HeadBarUpdateManager() => App.RunEnded += static () => Instance = null;

    /// <summary>The running instance, or null before the main loop has called <see cref="Init"/>.</summary>
    public static HeadBarUpdateManager? Instance { get; private set; }

    /// <summary>Height of the camera at which the objects were last scaled.</summary>
    [NonSerialized] public float curHeight;

    /// <summary>The scales for each template, as they are set in the scene.</summary>
    public List<ZoomScaleInfo> m_MinimapIconZoomScaleInfos = [];

    /// <summary>Makes this component the running instance. Called by the main loop.</summary>
    public void Init()
    {
        Instance = this;
        foreach (var info in m_MinimapIconZoomScaleInfos) m_MinimapIconInfoDic[info.PrefabKey] = info;
    }

    /// <summary>Starts to update the sign of a troop that moves.</summary>
    [NotExposed]
    public void AddUpdate(TroopHeadBarRoot? script)
    {
        if (script?.obj is not null && script.idxInAdvancedList < 0) m_TroopHeadBarRootList.Add(script);
    }

    /// <summary>Stops updating the sign of a troop.</summary>
    [NotExposed]
    public void RemoveUpdate(TroopHeadBarRoot? script)
    {
        if (script is not null && m_TroopHeadBarRootList.Remove(script)) script.idxInAdvancedList = -1;
    }

    /// <summary>Sets the depth of a sign from its position, so that nearer signs cover those behind them.</summary>
    /// <param name="needUpdate">
    /// True for a sign that moves, so that its depth is updated in every frame. Otherwise the depth is set only once, by this call.
    /// </param>
    public void AddUpdate(HeadBarDepth? script, bool needUpdate)
    {
        if (!script.IsAlive()) return;
        if (needUpdate && script.idxInAdvancedList < 0) m_HeadBarDepthList.Add(script);
        script.UpdateDepth(DepthAt(script.Transform));
    }

    /// <summary>Stops updating a sign.</summary>
    public void RemoveUpdate(HeadBarDepth? script)
    {
        if (script is not null && m_HeadBarDepthList.Remove(script)) script.idxInAdvancedList = -1;
    }

    /// <summary>
    /// Keeps the signs of troops from covering a widget, until the widget is destroyed. The widget must be scaled with the
    /// camera's height in the same way as these signs.
    /// </summary>
    public void KeepClear(Widget widget) => spacing.KeepClear(widget);

    /// <summary>Returns the army whose sign is at or close to a point of the screen, or null when there is none.</summary>
    public BaseUnit? GetUnitAt(Vector3 finger)
    {
        if (ControlledCamera is not { } camera) return null;
        var sign = spacing.FindAt(new(finger.X, finger.Y), camera);
        return sign?.troop?.BindedArmy;
    }

    /// <summary>
    /// Returns true when a point of the screen is on or close to a widget above the map. The widget must be scaled like the signs of
    /// troops.
    /// </summary>
    public bool IsMeant(Widget widget, Vector3 finger) =>
        ControlledCamera is { } camera && spacing.IsMeant(new(finger.X, finger.Y), camera, widget);

    /// <summary>Scales an object with the camera's height from now on. Returns null when no scale is defined for the key.</summary>
    public ZoomScaleObj? AddZoomScaleData(string key, Transform trans)
    {
        if (!m_MinimapIconInfoDic.ContainsKey(key)) return null;
        if (!m_ZoomScaleDic.TryGetValue(key, out var objects))
        {
            objects = new();
            m_ZoomScaleDic.Add(key, objects);
        }
        ZoomScaleObj added = new(trans);
        objects.Add(added);
        UpdateScale(GetScaleByPrefabName(key), trans);
        return added;
    }

    /// <summary>Stops scaling an object with the camera's height.</summary>
    public void RemoveZoomScaleData(string key, ZoomScaleObj? obj)
    {
        if (obj is null || !m_ZoomScaleDic.TryGetValue(key, out var objects)) return;
        if (objects.Remove(obj)) obj.idxInAdvancedList = -1;
    }

    /// <summary>Returns the scale of a template's objects at the current height of the camera, or 1 when none is defined.</summary>
    [NotExposed]
    public float GetScaleByPrefabName(string key)
    {
        if (!m_MinimapIconInfoDic.TryGetValue(key, out var info)) return 1f;
        if (curHeight <= info.LowHeight) return info.LowScale;
        if (curHeight >= info.HighHeight) return info.HighScale;
        var progress = (curHeight - info.LowHeight) / (info.HighHeight - info.LowHeight);
        return Maths.Lerp(info.LowScale, info.HighScale, progress);
    }

    /// <summary>Updates the depths, the positions and, when the camera's height has changed, the scales of the signs.</summary>
    protected override void OnFrame()
    {
        UpdateTroopHeadBarRoot();
        UpdateHeadBarDepth();
        if (ControlledCamera is not { } camera) return;
        spacing.Arrange(m_TroopHeadBarRootList, camera);
        if (camera.Transform.Position.Y == curHeight) return;
        curHeight = camera.Transform.Position.Y;
        UpdateZoomScale();
    }

    /// <summary>The camera that the player controls, or null while there is none.</summary>
    static Camera? ControlledCamera =>
        EntityAdminUtil.Running?.dataCacheComp?.curCtrlCam is { } camera && camera.IsAlive() ? camera : null;

    /// <summary>
    /// Returns the depth of a sign at its position. The camera looks along the negative x axis, so a sign with a greater x is nearer to it
    /// and is drawn in front.
    /// </summary>
    static int DepthAt(Transform sign) => (int)sign.LocalPosition.X;

    static void UpdateScale(float scale, Transform? trans)
    {
        if (trans.IsAlive()) trans.LocalScale = new(scale);
    }

    /// <summary>Updates the drawing order of the signs of moving troops, so that nearer signs cover those behind them.</summary>
    void UpdateTroopHeadBarRoot()
    {
        foreach (var sign in m_TroopHeadBarRootList)
            if (sign!.GetSelf() is { } signTransform) sign.UpdateDepth(DepthAt(signTransform));
    }

    /// <summary>
    /// Updates the drawing order of the moving signs that do not belong to troops, so that nearer signs cover those behind them.
    /// </summary>
    void UpdateHeadBarDepth()
    {
        foreach (var sign in m_HeadBarDepthList)
            if (sign.IsAlive()) sign.UpdateDepth(DepthAt(sign.Transform));
    }

    /// <summary>Adapts all scaled objects to the current height of the camera.</summary>
    void UpdateZoomScale()
    {
        foreach (var (key, objects) in m_ZoomScaleDic)
        {
            if (objects.Count == 0) continue;
            var scale = GetScaleByPrefabName(key);
            foreach (var item in objects) UpdateScale(scale, item!.Trans);
        }
    }
}
