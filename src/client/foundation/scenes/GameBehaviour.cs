namespace Trelm.Foundation;

/// <summary>Base of panels and script behaviours: finds the objects below it and their components.</summary>
public class GameBehaviour : TrelmBaseBehaviour
{
    /// <summary>A component by its type, or the object itself where that type is asked for.</summary>
    /// <param name="uri">A path below the search root; without one, this object is meant.</param>
    /// <param name="findTrans">The search root, in place of this object.</param>
    /// <returns>Null where the object or the component is missing.</returns>
    [Exposed]
    public EngineObject? GetControl(Type type, string? uri = null, Transform? findTrans = null, bool isLog = true)
    {
        if (string.IsNullOrEmpty(uri)) return Pick(Object, type);
        if (Find(uri, findTrans) is { } found) return Pick(found, type);
        if (isLog) DebugUtil.LogE($"GetControl<{type.Name}> Error: {uri}.");
        return null;
    }

    /// <inheritdoc cref="GetControl(Type, string?, Transform?, bool)"/>
    public T? GetControl<T>(string? uri = null, Transform? findTrans = null, bool isLog = true) where T : EngineObject =>
        GetControl(typeof(T), uri, findTrans, isLog) as T;

    /// <inheritdoc cref="GetControl(Type, string?, Transform?, bool)"/>
    /// <param name="typeName">A component's type name, or "GameObject".</param>
    [Exposed]
    public EngineObject? GetControl(string typeName, string uri, Transform? findTrans = null)
    {
        if (Find(uri, findTrans) is { } found) return typeName == nameof(GameObject) ? found : found.Get(typeName);
        DebugUtil.LogE($"GetControl({typeName}) Error: {Name}.");
        return null;
    }

    /// <summary>A component of the first object of this name below.</summary>
    public T? FindControl<T>(string name) where T : class
    {
        if (GameTool.DfsFindObject(Transform, name) is { } found) return found.Get<T>();
        DebugUtil.LogE($"FindControl<{typeof(T).Name}> Error: {name}.");
        return null;
    }

    [Exposed] public GameObject? FindGameObject(string uri) => MiscUtil.FindGameObject(Object, uri);

    GameObject? Find(string uri, Transform? findTrans) => (findTrans == null ? Transform : findTrans).Find(uri)?.Object;

    static EngineObject? Pick(GameObject target, Type type) => type == typeof(GameObject) ? target : target.Get(type);
}
