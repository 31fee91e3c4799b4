namespace Trelm.Engine;

/// <summary>Loads scenes and finds things in the loaded ones.</summary>
public static class Scenes
{
    static readonly List<Scene> loaded = [new("")];
    static readonly Queue<SceneLoad> requested = new();

    static Scenes() => GameLoop.Add(FramePhase.Destroy, RunRequested);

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
        var slash = path.IndexOf('/');
        if ((slash < 0 ? path : path[..slash]).SequenceEqual(at.Name))
        {
            if (slash < 0) return at;
            if (at.Transform.Find(path[(slash + 1)..]) is { Object.ActiveInHierarchy: true } below) return below.Object;
        }
        foreach (var child in at.Transform.Children)
            if (Find(child.Object, path) is { } found) return found;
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
        while (requested.Count > 0)
        {
            var load = requested.Dequeue();
            if (Sources.AsEnumerable().Reverse().Select(source => source(load.Name)).FirstOrDefault(found => found != null) is not { } asset)
            {
                Log.Error($"No scene is named '{load.Name}'.");
                load.Finish();
                continue;
            }
            var scene = new Scene(load.Name);
            if (!load.Additive)
            {
                foreach (var old in loaded.ToArray()) Empty(old, scene);
                loaded.Clear();
            }
            loaded.Add(scene);
            ObjectCopier.CopyScene(asset);
            load.Finish();
            Loaded?.Invoke(load.Name);
        }
    }

    static void Empty(Scene scene, Scene? survivors)
    {
        foreach (var root in scene.Roots.ToArray())
        {
            if (root == null) continue;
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
