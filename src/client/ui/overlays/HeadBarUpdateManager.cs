using Trelm.Battle;

namespace Trelm.UI;

/// <summary>Steps the signs over the map: their order follows their places, and their size the height of the camera.</summary>
[Exposed]
public sealed partial class HeadBarUpdateManager : Component
{
    /// <summary>How large the objects of a template are by the camera's height.</summary>
    [Exposed]
    public sealed class ZoomScaleInfo
    {
        public string PrefabKey = "";
        public int LowHeight, HighHeight;
        public float LowScale, HighScale;
    }

    readonly Dictionary<string, ZoomScaleInfo> m_MinimapIconInfoDic = [];
    readonly TroopHeadBarRootList m_TroopHeadBarRootList = new();
    readonly TroopSignSpacing spacing = new();
    readonly HeadBarDepthList m_HeadBarDepthList = new();
    readonly Dictionary<string, ZoomScaleObjList> m_ZoomScaleDic = [];

    static HeadBarUpdateManager() => App.RunEnded += static () => Instance = null;

    /// <summary>Null before the main loop has started it.</summary>
    public static HeadBarUpdateManager? Instance { get; private set; }

    /// <summary>Where the camera stood when the objects were last scaled.</summary>
    [NonSerialized] public float curHeight;

    public List<ZoomScaleInfo> m_MinimapIconZoomScaleInfos = [];

    public void Init()
    {
        Instance = this;
        foreach (var info in m_MinimapIconZoomScaleInfos) m_MinimapIconInfoDic[info.PrefabKey] = info;
    }

    [NotExposed]
    public void AddUpdate(TroopHeadBarRoot? script)
    {
        if (script?.obj is not null && script.idxInAdvancedList < 0) m_TroopHeadBarRootList.Add(script);
    }

    [NotExposed]
    public void RemoveUpdate(TroopHeadBarRoot? script)
    {
        if (script is not null && m_TroopHeadBarRootList.Remove(script)) script.idxInAdvancedList = -1;
    }

    /// <param name="needUpdate">The sign moves; else its place counts once.</param>
    public void AddUpdate(HeadBarDepth? script, bool needUpdate)
    {
        if (!script.IsAlive()) return;
        if (needUpdate && script.idxInAdvancedList < 0) m_HeadBarDepthList.Add(script);
        script.UpdateDepth(DepthAt(script.Transform));
    }

    public void RemoveUpdate(HeadBarDepth? script)
    {
        if (script is not null && m_HeadBarDepthList.Remove(script)) script.idxInAdvancedList = -1;
    }

    /// <summary>The signs of troops don't cover the widget, which is as large as they at any height, while it is there.</summary>
    public void KeepClear(Widget widget) => spacing.KeepClear(widget);

    /// <summary>Whose sign a finger on the screen means; null where there is none.</summary>
    public BaseUnit? GetUnitAt(Vector3 finger) => View is { } camera ? spacing.FindAt(new(finger.X, finger.Y), camera)?.troop?.BindedArmy : null;

    /// <summary>Whether a finger on the screen means a widget over the map that is as large as the signs at any height.</summary>
    public bool IsMeant(Widget widget, Vector3 finger) => View is { } camera && spacing.IsMeant(new(finger.X, finger.Y), camera, widget);

    /// <summary>Scales an object by the camera's height from now on; null where nobody has said how.</summary>
    public ZoomScaleObj? AddZoomScaleData(string key, Transform trans)
    {
        if (!m_MinimapIconInfoDic.ContainsKey(key)) return null;
        if (!m_ZoomScaleDic.TryGetValue(key, out var scaled)) m_ZoomScaleDic.Add(key, scaled = new());
        ZoomScaleObj added = new(trans);
        scaled.Add(added);
        UpdateScale(GetScaleByPrefabName(key), trans);
        return added;
    }

    public void RemoveZoomScaleData(string key, ZoomScaleObj? obj)
    {
        if (obj is not null && m_ZoomScaleDic.TryGetValue(key, out var scaled) && scaled.Remove(obj)) obj.idxInAdvancedList = -1;
    }

    [NotExposed]
    public float GetScaleByPrefabName(string key)
    {
        if (!m_MinimapIconInfoDic.TryGetValue(key, out var info)) return 1f;
        if (curHeight <= info.LowHeight) return info.LowScale;
        if (curHeight >= info.HighHeight) return info.HighScale;
        return Maths.Lerp(info.LowScale, info.HighScale, (curHeight - info.LowHeight) / (info.HighHeight - info.LowHeight));
    }

    protected override void OnFrame()
    {
        UpdateTroopHeadBarRoot();
        UpdateHeadBarDepth();
        if (View is not { } camera) return;
        spacing.Arrange(m_TroopHeadBarRootList, camera);
        if (camera.Transform.Position.Y == curHeight) return;
        curHeight = camera.Transform.Position.Y;
        UpdateZoomScale();
    }

    static Camera? View => EntityAdminUtil.Running?.dataCacheComp?.curCtrlCam is { } camera && camera.IsAlive() ? camera : null;

    /// <summary>What lies nearer to the camera's foot covers what lies behind it.</summary>
    static int DepthAt(Transform sign) => (int)sign.LocalPosition.X;

    static void UpdateScale(float scale, Transform? trans)
    {
        if (trans.IsAlive()) trans.LocalScale = new(scale);
    }

    void UpdateTroopHeadBarRoot()
    {
        foreach (var sign in m_TroopHeadBarRootList)
            if (sign!.GetSelf() is { } place) sign.UpdateDepth(DepthAt(place));
    }

    void UpdateHeadBarDepth()
    {
        foreach (var sign in m_HeadBarDepthList)
            if (sign.IsAlive()) sign.UpdateDepth(DepthAt(sign.Transform));
    }

    void UpdateZoomScale()
    {
        foreach (var (key, scaled) in m_ZoomScaleDic)
        {
            if (scaled.Count == 0) continue;
            var scale = GetScaleByPrefabName(key);
            foreach (var item in scaled) UpdateScale(scale, item!.Trans);
        }
    }
}
