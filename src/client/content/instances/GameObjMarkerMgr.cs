using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Content;

/// <summary>
/// The part that all pools of scene objects share. It prepares templates, holds unused instances below its own object, and releases
/// instances whose life time has ended. It also updates all pools in every frame.
/// </summary>
public sealed class GameObjMarkerMgr : MonoSingletonT<GameObjMarkerMgr>
{
    /// <summary>
    /// The templates that <see cref="GetProto{T}"/> has prepared. Each template is both key and value, so that this method finds and
    /// returns it in one step.
    /// </summary>
    readonly Dictionary<GameObject, GameObject> protos = [];

    /// <summary>The instances that are released when their life time ends.</summary>
    readonly PoolMarkerList m_autoManaged = new(32);

    /// <summary>True when <see cref="m_autoManaged"/> has empty slots, because instances were removed from it.</summary>
    bool m_hasRemovedInAutoManaged;

    /// <summary>Parent of unused instances, and of new instances for which no parent is given.</summary>
    public Transform RootTransform => Transform;

    /// <summary>Number of instances that will be released automatically.</summary>
    public int AutoManagedCount => m_autoManaged.Count;

    /// <summary>
    /// Prepares a template for spawning and returns it. Afterwards its copies are inactive at first, and have a marker component, which
    /// stores to which pool they belong.
    /// </summary>
    /// <param name="autoAdd">If false, a template that has not been prepared yet is left unchanged, and the result is null.</param>
    public GameObject? GetProto<T>(GameObject template, bool autoAdd) where T : IPoolMarker, new()
    {
        if (protos.TryGetValue(template, out var proto) || !autoAdd) return proto;
        if (template.Get<IPoolMarker>() is null) template.Add<T>();
        template.SetActive(false);
        protos.Add(template, template);
        return template;
    }

    /// <summary>
    /// Creates an inactive instance of a template below the parent. Without a parent, it is placed below <see cref="RootTransform"/>.
    /// </summary>
    public static T CreateNew<T>(GameObject template, Transform? parent) where T : IPoolMarker, new()
    {
        var manager = Instance;
        if (parent == null) parent = manager?.RootTransform;
        // GetProto deactivates the template, so its copies are inactive, too.
        var preparedTemplate = manager?.GetProto<T>(template, autoAdd: true) ?? template;
        var instance = GameObject.Copy(preparedTemplate, parent);
        var marker = GetOrReplaceMarker<T>(instance);
        // The instance is below its parent already. Without a parent, this call only resets the position, the rotation and the scale.
        marker.ResetPlacement(parent: null);
        return marker;
    }

    public void RemoveProto(GameObject template) => protos.Remove(template);

    /// <summary>Adds an instance to those that are released automatically when their life time ends.</summary>
    public void AddAutoManaged(IPoolMarker marker)
    {
        if (marker.idxInList == -1) m_autoManaged.Add(marker);
    }

    /// <summary>Removes an instance from those that are released automatically.</summary>
    public void RemoveAutoManaged(IPoolMarker marker)
    {
        if (marker.idxInList == -1) return;
        m_hasRemovedInAutoManaged = true;
        m_autoManaged.RemoveDelay(marker);
        marker.idxInList = -1;
    }

    /// <summary>
    /// Returns the marker component of a new instance. If the template was prepared for another kind of pool, the marker has another type
    /// and is replaced.
    /// </summary>
    static T GetOrReplaceMarker<T>(GameObject instance) where T : IPoolMarker, new()
    {
        var marker = instance.Get<IPoolMarker>();
        if (marker is T matchingMarker) return matchingMarker;
        DestroyNow(marker);
        return instance.Add<T>();
    }

    /// <summary>Releases the instances whose life time has ended.</summary>
    void UpdateAutoManaged()
    {
        for (var i = 0; i < m_autoManaged.Count; i++)
        {
            // Markers that were removed during this loop leave a null entry behind.
            if (m_autoManaged[i] is not { } marker) continue;
            var isExpired = !marker.UpdateSelf();
            if (isExpired) marker.Release();
        }
        if (!m_hasRemovedInAutoManaged) return;
        m_autoManaged.FinishRemoveDelay();
        m_hasRemovedInAutoManaged = false;
    }

    /// <summary>Removes destroyed templates from the list of prepared ones.</summary>
    void CleanInvalid()
    {
        // A dictionary allows removing entries inside a loop.
        foreach (var template in protos.Keys)
            if (template == null) protos.Remove(template!);
    }

    /// <summary>Makes sure that this object has a disabled panel, so that the unused widgets below it are not drawn.</summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        if (Get<WidgetPanel>() is { } panel) panel.Enabled = false;
        else Object.Add<WidgetPanel>(static made => made.Enabled = false);
    }

    /// <summary>Updates the effect limits and all pools. This releases expired instances and destroys some of the unused ones.</summary>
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
