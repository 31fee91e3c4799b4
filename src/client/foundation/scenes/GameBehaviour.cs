namespace Trelm.Foundation;

/// <summary>
/// Base of panels and script behaviours. Its methods find objects below its own object, and the components of these objects.
/// </summary>
public class GameBehaviour : TrelmBaseBehaviour
{
    /// <summary>Returns a component of an object, or the object itself if the type is GameObject.</summary>
    /// <param name="uri">
    /// Path of the object, starting below <paramref name="findTrans"/>. Without a path, the object of this behaviour is used.
    /// </param>
    /// <param name="findTrans">Object at which the path starts. Null stands for the object of this behaviour.</param>
    /// <returns>Null if the object or the component does not exist.</returns>
    [Exposed]
    public EngineObject? GetControl(Type type, string? uri = null, Transform? findTrans = null, bool isLog = true)
    {
        if (string.IsNullOrEmpty(uri)) return GetObjectOrComponent(Object, type);
        if (Find(uri, findTrans) is { } found) return GetObjectOrComponent(found, type);
        if (isLog) DebugUtil.LogE($"GetControl<{type.Name}> Error: {uri}.");
        return null;
    }

    /// <inheritdoc cref="GetControl(Type, string?, Transform?, bool)"/>
    public T? GetControl<T>(string? uri = null, Transform? findTrans = null, bool isLog = true) where T : EngineObject =>
        GetControl(typeof(T), uri, findTrans, isLog) as T;

    /// <inheritdoc cref="GetControl(Type, string?, Transform?, bool)"/>
    /// <param name="typeName">Name of the component's type, or "GameObject".</param>
    [Exposed]
    public EngineObject? GetControl(string typeName, string uri, Transform? findTrans = null)
    {
        if (Find(uri, findTrans) is { } found) return typeName == nameof(GameObject) ? found : found.Get(typeName);
        DebugUtil.LogE($"GetControl({typeName}) Error: {Name}.");
        return null;
    }

    /// <summary>Returns a component of the first object below this one that has the given name, at any depth.</summary>
    public T? FindControl<T>(string name) where T : class
    {
        if (GameTool.DfsFindObject(Transform, name) is { } found) return found.Get<T>();
        DebugUtil.LogE($"FindControl<{typeof(T).Name}> Error: {name}.");
        return null;
    }

    [Exposed] public GameObject? FindGameObject(string uri) => MiscUtil.FindGameObject(Object, uri);

    GameObject? Find(string uri, Transform? findTrans)
    {
        var start = findTrans == null ? Transform : findTrans;
        return start.Find(uri)?.Object;
    }

    /// <summary>Returns a component of an object, or the object itself if the type is GameObject.</summary>
    static EngineObject? GetObjectOrComponent(GameObject target, Type type) =>
        type == typeof(GameObject) ? target : target.Get(type);
}
