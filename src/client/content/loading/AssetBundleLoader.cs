using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Loads assets and scenes from bundles. Each bundle stays open as long as an asset of it, or another bundle that needs it, is held.</summary>
/// <param name="files">Finds the bundles' files; those that updates have brought come first where it is null.</param>
public sealed class AssetBundleLoader(IResourcePathQuery? files = null) : IAssetLoader
{
    /// <summary>One asset on its way, and everybody who waits for it.</summary>
    public sealed class AsyncLoadOp(string assetPath)
    {
        public string assetPath { get; } = assetPath;

        /// <summary>Missing while the bundles still open.</summary>
        public AssetRequest? asyncOp { get; private set; }

        public event Action<string, EngineObject?>? OnLoadEvent;

        public void AssignEvent(Action<string, EngineObject?>? onLoad) => OnLoadEvent += onLoad;

        public void AssignOp(AssetRequest request)
        {
            asyncOp = request;
            request.Completed += _ => Answer(request.Get<EngineObject>());
        }

        /// <summary>Nobody is called any more: the bundle is gone, and with it the hold that the answer would speak of.</summary>
        internal void Abandon() => OnLoadEvent = null;

        internal void Answer(EngineObject? asset)
        {
            var callbacks = OnLoadEvent;
            OnLoadEvent = null;
            callbacks?.Invoke(assetPath, asset);
        }
    }

    /// <summary>How many bundles an asset still waits for.</summary>
    sealed class Opening
    {
        public int Count;
    }

    readonly Dictionary<string, LoadedAssetBundle> bundleCache = [];
    readonly Dictionary<string, string[]> dependencyRecord = [];
    readonly Dictionary<string, AsyncLoadOp> assetAsyncLoadOps = [];
    BundleManifest? mAssetBundleManifest;

    /// <summary>Asks again for the scene that is to replace all others, until it stands.</summary>
    Action? nextScene;

    HotFixFileMgr assetDatabase = HotFixFileMgr.Instance;

    /// <summary>The loader of a scene that is about to go: whoever needs one of its bundles takes it over instead of reading it again.</summary>
    internal static AssetBundleLoader? Outgoing { get; set; }

    public IReadOnlyDictionary<string, LoadedAssetBundle> LoadedBundles => bundleCache;

    public BundleManifest? GetManifest() => mAssetBundleManifest;

    public void Initialize()
    {
        InitManifest();
        assetDatabase = HotFixFileMgr.Instance;
        // a reset has closed what it was read from
        nextScene?.Invoke();
    }

    public void InitManifest()
    {
        var holder = LoadBundleInternal(GameConst.OsDir, null);
        mAssetBundleManifest = holder.IsOpen ? holder.LoadAsset<BundleManifest>(BundleManifest.AssetName) : null;
    }

    public bool GetAssetBundle(string name, out LoadedAssetBundle? bundle) => bundleCache.TryGetValue(name, out bundle);
    public void AddAssetBundle(string name, LoadedAssetBundle bundle) => bundleCache[name] = bundle;

    /// <summary>Whether an asynchronous load of the asset is on its way.</summary>
    internal bool IsLoading(string path) => assetAsyncLoadOps.ContainsKey(path);

    /// <summary>Opens a bundle with all that it needs. Who keeps it adds a hold of its own.</summary>
    public LoadedAssetBundle LoadAssetBundle(string bundleName)
    {
        var bundle = LoadBundleInternal(bundleName, null);
        var dependencies = GetDependentBundles(bundleName, out var added);
        for (var i = dependencies.Length - 1; i >= 0; i--) LoadBundleInternal(dependencies[i], added ? bundleName : null);
        return bundle;
    }

    public T? LoadAsset<T>(string path) where T : EngineObject => LoadAssetBundle(BundleOf(path)).LoadAsset<T>(path);

    public void LoadAssetAsync(string path, Action<string, EngineObject?>? onLoad)
    {
        if (assetAsyncLoadOps.TryGetValue(path, out var operation))
        {
            operation.AssignEvent(onLoad);
            return;
        }
        var bundleName = BundleOf(path);
        operation = new(path);
        // in one with the answer, and first: until then it is on its way, and a callback that asks again starts a new request
        operation.AssignEvent((_, _) => Forget(operation));
        operation.AssignEvent(onLoad);
        assetAsyncLoadOps.Add(path, operation);
        OpenBundles(operation, bundleName, onLoad);
    }

    public IEnumerator<Wait> LoadAssetAsync<T>(string path, T? asset) where T : EngineObject
    {
        LoadAssetAsync(path, null);
        while (IsLoading(path)) yield return Wait.Frame;
    }

    public bool Unload(string path)
    {
        if (assetDatabase.GetAssetInfo(path) is not { } record) return false;
        UnloadAssetBundle(record.assetBundleName, path, null);
        return true;
    }

    /// <summary>Gives back one hold, of an asset or of another bundle; the last one closes the bundle.</summary>
    public void UnloadAssetBundle(string bundleName, string? assetPath, string? referringBundle)
    {
        if (!bundleCache.TryGetValue(bundleName, out var bundle)) return;
        bundle.UnloadAsset(assetPath);
        bundle.UnBindBundle(referringBundle);
        if (bundle.referCount != 0) return;
        bundle.Unload();
        bundleCache.Remove(bundleName);
        UnloadDependecies(bundleName);
    }

    public void UnloadDependecies(string bundleName)
    {
        if (!dependencyRecord.TryGetValue(bundleName, out var dependencies)) return;
        for (var i = dependencies.Length - 1; i >= 0; i--) UnloadAssetBundle(dependencies[i], null, bundleName);
        dependencyRecord.Remove(bundleName);
    }

    public bool LoadScene(string levelName, bool isAdditive)
    {
        Action ask = () => LoadScene(levelName, isAdditive);
        if (!isAdditive) nextScene = ask;
        var path = (GameConst.GameScenesRelativeRootDir + levelName).ToLowerInvariant() + ".zorab";
        if (assetDatabase.GetAssetInfo(path) is null)
        {
            Open(null);
            return false;
        }
        // whoever warms the scene up would get the only answer
        assetAsyncLoadOps.Remove(path);
        LoadAssetAsync(path, (_, _) =>
        {
            // read first, so that the change to it takes no longer than it must
            if (Bundle.LoadFoundAsync(path) is not { } reading) Open(null);
            else reading.Completed += Open;
        });
        return true;

        void Open(AsyncOperation? read)
        {
            // one that is read more slowly than the next must not take its place
            if (!isAdditive && nextScene != ask) return;
            Scenes.Load(levelName, isAdditive).Completed += _ =>
            {
                GC.KeepAlive(read);
                if (nextScene == ask) nextScene = null;
            };
        }
    }

    public void UnloadAll()
    {
        foreach (var bundle in bundleCache.Values) bundle.Unload();
        foreach (var operation in assetAsyncLoadOps.Values) operation.Abandon();
        bundleCache.Clear();
        dependencyRecord.Clear();
        assetAsyncLoadOps.Clear();
    }

    public void Reset()
    {
        var kept = new HashSet<string>();
        foreach (var path in ResourcesMgr.Instance.softResetExclude)
        {
            if (assetDatabase.GetAssetInfo(path) is not { } record) continue;
            kept.Add(record.assetBundleName);
            // not noted as asked for: a bundle that is not open has yet to take its holds
            kept.UnionWith(dependencyRecord.GetValueOrDefault(record.assetBundleName) ?? DependenciesOf(record.assetBundleName));
        }
        foreach (var (name, bundle) in bundleCache)
        {
            if (kept.Contains(name)) continue;
            bundle.Unload();
            bundleCache.Remove(name);
            dependencyRecord.Remove(name);
        }
        // later requests must not join one whose bundle is gone
        foreach (var operation in assetAsyncLoadOps.Values)
        {
            if (assetDatabase.GetAssetInfo(operation.assetPath) is { } record && kept.Contains(record.assetBundleName)) continue;
            operation.Abandon();
            Forget(operation);
        }
    }

    public void Update() { }

    string BundleOf(string path) =>
        assetDatabase.GetAssetInfo(path)?.assetBundleName ?? throw new KeyNotFoundException("no record tells which bundle holds it");

    Bundle? TakeOver(string bundleName) =>
        // an update may have brought another file
        Outgoing is { } other && other.FileOf(bundleName) == FileOf(bundleName) && other.bundleCache.Remove(bundleName, out var bundle) ? bundle.assetBundle : null;

    string FileOf(string bundleName) => (files ?? ResourcePathMgr.Instance.HotFixQuery).GetFullPath(bundleName);

    /// <param name="added">The list was asked for the first time since the bundle was opened: only then does the bundle take its holds.</param>
    string[] GetDependentBundles(string bundleName, out bool added)
    {
        added = !dependencyRecord.TryGetValue(bundleName, out var dependencies);
        if (added) dependencyRecord[bundleName] = dependencies = DependenciesOf(bundleName);
        return dependencies!;
    }

    string[] DependenciesOf(string bundleName) => mAssetBundleManifest == null ? [] : mAssetBundleManifest.DependenciesOf(bundleName);

    LoadedAssetBundle LoadBundleInternal(string bundleName, string? referringBundle)
    {
        if (bundleCache.TryGetValue(bundleName, out var bundle)) bundle.OnAsyncLoad();
        else bundleCache.Add(bundleName, bundle = new(TakeOver(bundleName) ?? Bundle.Open(FileOf(bundleName))));
        bundle.BindBundle(referringBundle);
        return bundle;
    }

    LoadedAssetBundle OpenAsync(string bundleName, string? referringBundle)
    {
        if (!bundleCache.TryGetValue(bundleName, out var bundle))
            bundleCache.Add(bundleName, bundle = TakeOver(bundleName) is { } open ? new(open) : new(Bundle.OpenAsync(FileOf(bundleName))));
        bundle.BindBundle(referringBundle);
        return bundle;
    }

    void OpenBundles(AsyncLoadOp operation, string bundleName, Action<string, EngineObject?>? onLoad)
    {
        var opening = new Opening();
        LoadBundleAsyncInternal(bundleName, null, opening, Continue);
        var dependencies = GetDependentBundles(bundleName, out var added);
        for (var i = dependencies.Length - 1; i >= 0; i--) LoadBundleAsyncInternal(dependencies[i], added ? bundleName : null, opening, Continue);
        if (opening.Count == 0) Continue();

        void Continue() => LoadAssetAsyncInternal(operation, bundleName, onLoad);
    }

    void LoadBundleAsyncInternal(string bundleName, string? referringBundle, Opening opening, Action allOpen)
    {
        var bundle = OpenAsync(bundleName, referringBundle);
        if (bundle.asyncOp is not { } pending) return;
        opening.Count++;
        pending.Completed += _ =>
        {
            bundle.OnAsyncLoad();
            if (--opening.Count == 0) allOpen();
        };
    }

    void LoadAssetAsyncInternal(AsyncLoadOp operation, string bundleName, Action<string, EngineObject?>? onLoad)
    {
        // a reset has dropped the request meanwhile
        if (!assetAsyncLoadOps.TryGetValue(operation.assetPath, out var current) || current != operation) return;
        // closed while it opened, with the last hold of somebody else: it may be opening once more
        if (!bundleCache.TryGetValue(bundleName, out var bundle) || bundle.asyncOp is not null) OpenBundles(operation, bundleName, onLoad);
        else if (!bundle.IsOpen)
        {
            // a load in vain is a hold too: whoever gives it back lets the next load try the file again
            bundle.BindBundle(bundleName);
            operation.Answer(null);
        }
        else if (bundle.assetBundle!.HoldsScenes)
        {
            Forget(operation);
            bundle.BindBundle(bundleName);
            onLoad?.Invoke(operation.assetPath, null);
        }
        else operation.AssignOp(bundle.LoadAssetAsync(operation.assetPath));
    }

    void Forget(AsyncLoadOp operation)
    {
        if (assetAsyncLoadOps.TryGetValue(operation.assetPath, out var current) && current == operation) assetAsyncLoadOps.Remove(operation.assetPath);
    }
}
