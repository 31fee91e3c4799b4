namespace Trelm.Engine;

/// <summary>Loads scenes and finds things in the loaded ones.</summary>
public static class Scenes
{
    static readonly List<Scene> loaded = [new("")];
    static readonly Queue<SceneLoad> requested = new();

    static Scenes() => GameLoop.Add(FramePhase.SceneChange, RunRequested);

    /// <summary>Finds a scene's content by its bare name; the content room and the game add their sources, the newest is asked first.</summary>
    public static List<Func<string, SceneAsset?>> Sources { get; } = [];

    /// <summary>Raised with the scene's name after its objects stand.</summary>
    public static event Action<string>? Loaded;

    /// <summary>Where new objects go.</summary>
    public static Scene Active => loaded[^1];

    public static IReadOnlyList<Scene> All => loaded;

    /// <summary>Replaces the running scenes, or adds to them, at the end of this frame.</summary>
    /// <returns>Done when the scene stands, also when no source knows it: then the old scenes stay.</returns>
    public static AsyncOperation Load(string name, bool additive = false)
    {
        var load = new SceneLoad(name, additive);
        requested.Enqueue(load);
        return load;
    }

    /// <summary>The first live component of this kind on an active object.</summary>
    public static T? Find<T>(bool includeInactive = false) where T : class
    {
        foreach (var scene in loaded)
            foreach (var root in scene.Roots)
                if (root.GetBelow<T>(includeInactive) is { } found) return found;
        return null;
    }

    public static List<T> FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var scene in loaded)
            foreach (var root in scene.Roots) root.GetAllBelow(found, includeInactive);
        return found;
    }

    /// <summary>An active object by its name anywhere, or by a path with slashes from any object on.</summary>
    public static GameObject? FindObject(ReadOnlySpan<char> path)
    {
        foreach (var scene in loaded)
            foreach (var root in scene.Roots)
                if (Find(root, path) is { } found) return found;
        return null;
    }

    static GameObject? Find(GameObject at, ReadOnlySpan<char> path)
    {
        if (!at.ActiveInHierarchy) return null;
        if (Follow(at, path) is { } own) return own;
        foreach (var child in at.Transform.Children)
            if (Find(child.Object, path) is { } found) return found;
        return null;
    }

    /// <summary>Where a path leads that begins with this object's own name.</summary>
    static GameObject? Follow(GameObject at, ReadOnlySpan<char> path)
    {
        var slash = path.IndexOf('/');
        if (!at.ActiveInHierarchy || !(slash < 0 ? path : path[..slash]).SequenceEqual(at.Name)) return null;
        if (slash < 0) return at;
        foreach (var child in at.Transform.Children)
            if (Follow(child.Object, path[(slash + 1)..]) is { } found) return found;
        return null;
    }

    /// <summary>Destroys every object, survivors too, for the end of the run and between tests.</summary>
    public static void Clear()
    {
        requested.Clear();
        foreach (var scene in loaded.ToArray()) Empty(scene, survivors: null);
        loaded.Clear();
        loaded.Add(new(""));
    }

    static void RunRequested()
    {
        // what a new scene asks for at once has its turn at the end of the next frame
        for (var left = requested.Count; left > 0 && requested.Count > 0; left--) Replace(requested.Dequeue());
    }

    static void Replace(SceneLoad load)
    {
        if (Sources.AsEnumerable().Reverse().Select(source => source(load.Name)).FirstOrDefault(found => found != null) is not { } asset)
        {
            Log.Error($"No scene is named '{load.Name}'.");
            load.Finish();
            return;
        }
        var scene = new Scene(load.Name);
        // first, so that what the dying objects make lands in it
        loaded.Add(scene);
        while (!load.Additive && loaded[0] != scene)
        {
            Empty(loaded[0], scene);
            loaded.RemoveAt(0);
        }
        ObjectCopier.CopyScene(asset);
        load.Finish();
        Loaded?.Invoke(load.Name);
    }

    static void Empty(Scene scene, Scene? survivors)
    {
        foreach (var root in scene.Roots.ToArray())
        {
            // the end of another may have moved it away
            if (root == null || root.Scene != scene) continue;
            if (survivors is null || !root.SurvivesLoads)
            {
                EngineObject.DestroyNow(root);
                continue;
            }
            root.LeaveRoots();
            survivors.Add(root);
            root.Scene = survivors;
        }
    }

    sealed class SceneLoad(string name, bool additive) : AsyncOperation
    {
        public string Name => name;
        public bool Additive => additive;
        public new void Finish() => base.Finish();
    }
}
