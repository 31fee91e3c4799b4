namespace Trelm.Engine;

/// <summary>Loads scenes, and finds objects and components in them.</summary>
public static class Scenes
{
    // The list always contains a scene, so that objects can be created before the first scene is loaded.
    static readonly List<Scene> loaded = [new("")];
    static readonly Queue<SceneLoad> requested = new();

    static Scenes() => GameLoop.Add(FramePhase.SceneChange, RunRequested);

    /// <summary>
    /// Functions that return the content of the scene with a given name, or null if they don't have it. The function that was added last is
    /// asked first.
    /// </summary>
    public static List<Func<string, SceneAsset?>> Sources { get; } = [];

    /// <summary>Raised with the name of a scene after its objects have been made.</summary>
    public static event Action<string>? Loaded;

    /// <summary>The scene that gets new objects: the one that was loaded last.</summary>
    public static Scene Active => loaded[^1];

    public static IReadOnlyList<Scene> All => loaded;

    /// <summary>Loads a scene at the end of this frame. It replaces the loaded scenes, or is added to them if it is additive.</summary>
    /// <returns>
    /// An operation that is done when the objects of the scene have been made, or when the scene was not found. In the latter case the old
    /// scenes stay.
    /// </returns>
    public static AsyncOperation Load(string name, bool additive = false)
    {
        var load = new SceneLoad(name, additive);
        requested.Enqueue(load);
        return load;
    }

    /// <summary>Returns the first component of this type on an active object, or on any object if inactive ones are included.</summary>
    public static T? Find<T>(bool includeInactive = false) where T : class
    {
        foreach (var scene in loaded)
            foreach (var root in scene.Roots)
                if (root.GetBelow<T>(includeInactive) is { } found) return found;
        return null;
    }

    /// <summary>Returns all components of this type on active objects, or on all objects if inactive ones are included.</summary>
    public static List<T> FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var scene in loaded)
            foreach (var root in scene.Roots) root.GetAllBelow(found, includeInactive);
        return found;
    }

    /// <summary>
    /// Returns the first active object with this name, at any depth. A path such as "Name/Child" returns the child of the object "Name".
    /// </summary>
    public static GameObject? FindObject(ReadOnlySpan<char> path)
    {
        foreach (var scene in loaded)
            foreach (var root in scene.Roots)
                if (Find(root, path) is { } found) return found;
        return null;
    }

    /// <summary>Returns the object to which a path leads from this object or from any object below it.</summary>
    static GameObject? Find(GameObject start, ReadOnlySpan<char> path)
    {
        if (!start.ActiveInHierarchy) return null;
        if (Follow(start, path) is { } own) return own;
        foreach (var child in start.Transform.Children)
            if (Find(child.Object, path) is { } found) return found;
        return null;
    }

    /// <summary>
    /// Returns the object at the end of a path whose first name is that of <paramref name="start"/>, or null if there is no such object.
    /// </summary>
    static GameObject? Follow(GameObject start, ReadOnlySpan<char> path)
    {
        var slash = path.IndexOf('/');
        var name = slash < 0 ? path : path[..slash];
        if (!start.ActiveInHierarchy || !name.SequenceEqual(start.Name)) return null;
        if (slash < 0) return start;
        foreach (var child in start.Transform.Children)
            if (Follow(child.Object, path[(slash + 1)..]) is { } found) return found;
        return null;
    }

    /// <summary>
    /// Destroys all objects, also those that survive the loading of scenes. Used at the end of the program and between tests.
    /// </summary>
    public static void Clear()
    {
        requested.Clear();
        foreach (var scene in loaded.ToArray()) RemoveObjects(scene, survivorScene: null);
        loaded.Clear();
        loaded.Add(new(""));
    }

    /// <summary>Loads the scenes that were requested in this frame.</summary>
    static void RunRequested()
    {
        // A new scene may request another one while it is loaded. That one is loaded at the end of the next frame.
        for (var remaining = requested.Count; remaining > 0 && requested.Count > 0; remaining--) Load(requested.Dequeue());
    }

    /// <summary>Returns the content of a scene, or null if no source has it. The source that was added last is asked first.</summary>
    static SceneAsset? FindAsset(string sceneName)
    {
        for (var i = Sources.Count - 1; i >= 0; i--)
        {
            var asset = Sources[i](sceneName);
            if (asset != null) return asset;
        }
        return null;
    }

    /// <summary>
    /// Carries out a request: makes the objects of the new scene after destroying the old scenes, unless the new one is additive.
    /// </summary>
    static void Load(SceneLoad load)
    {
        var asset = FindAsset(load.Name);
        if (asset == null)
        {
            Log.Error($"The scene '{load.Name}' was not found, so the loaded scenes stay. Check its name, and whether its bundle is open.");
            load.Finish();
            return;
        }
        var scene = new Scene(load.Name);
        // Add the new scene before destroying the old ones. Objects that are created meanwhile then belong to the new scene.
        loaded.Add(scene);
        while (!load.Additive && loaded[0] != scene)
        {
            RemoveObjects(loaded[0], scene);
            loaded.RemoveAt(0);
        }
        ObjectCopier.CopyScene(asset);
        load.Finish();
        Loaded?.Invoke(load.Name);
    }

    /// <summary>
    /// Destroys the objects of a scene, but moves those that survive the loading of scenes to another scene, if one is given.
    /// </summary>
    static void RemoveObjects(Scene scene, Scene? survivorScene)
    {
        foreach (var root in scene.Roots.ToArray())
        {
            // Skip objects that were destroyed or moved by the callbacks of the objects before them.
            if (root == null || root.Scene != scene) continue;
            if (survivorScene is null || !root.SurvivesLoads)
            {
                EngineObject.DestroyNow(root);
                continue;
            }
            root.LeaveRoots();
            survivorScene.Add(root);
            root.Scene = survivorScene;
        }
    }

    /// <summary>A request to load a scene, which is carried out at the end of the frame.</summary>
    sealed class SceneLoad(string name, bool additive) : AsyncOperation
    {
        public string Name => name;
        public bool Additive => additive;
        public new void Finish() => base.Finish();
    }
}
