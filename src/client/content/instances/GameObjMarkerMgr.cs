using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Content;

/// <summary>What all pools of scene objects share: prepared templates, the root of parked instances and the releasing by time. Its frame drives every pool.</summary>
public sealed class GameObjMarkerMgr : MonoSingletonT<GameObjMarkerMgr>
{
    readonly Dictionary<GameObject, GameObject> protos = [];
    readonly PoolMarkerList m_autoManaged = new(32);
    bool m_hasRemovedInAutoManaged;

    /// <summary>The parent of parked instances, and of those made without one.</summary>
    public Transform RootTransform => Transform;

    /// <summary>The number of instances that wait for their time.</summary>
    public int AutoManagedCount => m_autoManaged.Count;

    /// <summary>The template, prepared so that its copies start inactive and carry a marker.</summary>
    /// <param name="autoAdd">Prepares it where nobody has; otherwise that gives null.</param>
    public GameObject? GetProto<T>(GameObject template, bool autoAdd) where T : IPoolMarker, new()
    {
        if (protos.TryGetValue(template, out var proto) || !autoAdd) return proto;
        if (template.Get<IPoolMarker>() is null) template.Add<T>();
        template.SetActive(false);
        protos.Add(template, template);
        return template;
    }

    /// <summary>Copies a template under the parent, or else under the root, where it waits to be activated.</summary>
    public static T CreateNew<T>(GameObject template, Transform? parent) where T : IPoolMarker, new()
    {
        var manager = Instance;
        if (parent == null) parent = manager?.RootTransform;
        var marker = MarkerOf<T>(GameObject.Copy(manager?.GetProto<T>(template, autoAdd: true) ?? template, parent));
        marker.Place(parent: null);
        return marker;
    }

    public void RemoveProto(GameObject template) => protos.Remove(template);

    /// <summary>From now on the instance is released when its life time ends.</summary>
    public void AddAutoManaged(IPoolMarker marker)
    {
        if (marker.idxInList == -1) m_autoManaged.Add(marker);
    }

    public void RemoveAutoManaged(IPoolMarker marker)
    {
        if (marker.idxInList == -1) return;
        m_hasRemovedInAutoManaged = true;
        m_autoManaged.RemoveDelay(marker);
        marker.idxInList = -1;
    }

    /// <summary>The copy's one marker, of the kind asked for: the template may have been prepared for another.</summary>
    static T MarkerOf<T>(GameObject copy) where T : IPoolMarker, new()
    {
        var marker = copy.Get<IPoolMarker>();
        if (marker is T fitting) return fitting;
        DestroyNow(marker);
        return copy.Add<T>();
    }

    void UpdateAutoManaged()
    {
        for (var i = 0; i < m_autoManaged.Count; i++)
            if (m_autoManaged[i] is { } marker && !marker.UpdateSelf()) marker.Release();
        if (!m_hasRemovedInAutoManaged) return;
        m_autoManaged.FinishRemoveDelay();
        m_hasRemovedInAutoManaged = false;
    }

    /// <summary>Forgets templates that were unloaded.</summary>
    void CleanInvalid()
    {
        foreach (var template in protos.Keys)
            if (template == null) protos.Remove(template!);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        // a panel that is switched off keeps parked widgets from being drawn
        if (Get<WidgetPanel>() is { } panel) panel.Enabled = false;
        else Object.Add<WidgetPanel>(static made => made.Enabled = false);
    }

    protected override void OnFrame()
    {
        EffectCtrlMgr.Instance.Update();
        UpdateAutoManaged();
        GameObjectLRUMgr.Instance.Update();
        GameObjectPoolMgr.Instance.Update();
        CleanInvalid();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        GameObjectLRUMgr.Destroy();
        GameObjectPoolMgr.Destroy();
    }
}
