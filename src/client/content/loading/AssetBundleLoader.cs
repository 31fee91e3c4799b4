using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>
/// Loads assets and scenes from bundles. A bundle stays open as long as one of its assets, or another bundle that depends on it, is in use.
/// </summary>
/// <param name="files">Finds the files of the bundles. By default, these are the patched files first and then those of the package.</param>
public sealed class AssetBundleLoader(IResourcePathQuery? files = null) : IAssetLoader
{
    /// <summary>An asynchronous load of one asset, with the callbacks of everyone who waits for it.</summary>
    public sealed class AsyncLoadOp(string assetPath)
    {
        public string assetPath { get; } = assetPath;

        /// <summary>The request for the asset itself, or null while its bundles are still being opened.</summary>
        public AssetRequest? asyncOp { get; private set; }

        public event Action<string, EngineObject?>? OnLoadEvent;

        public void AssignEvent(Action<string, EngineObject?>? onLoad) => OnLoadEvent += onLoad;

        public void AssignOp(AssetRequest request)
        {
            asyncOp = request;
            request.Completed += _ => Answer(request.Get<EngineObject>());
        }

        /// <summary>
        /// Removes all callbacks. A callback may release the reference that the load added to the bundle, but after the bundle
        /// was closed that reference no longer exists.
        /// </summary>
        internal void Abandon() => OnLoadEvent = null;

        internal void Answer(EngineObject? asset)
        {
            var callbacks = OnLoadEvent;
            OnLoadEvent = null;
            callbacks?.Invoke(assetPath, asset);
        }
    }

    /// <summary>Counts the bundles that still have to be opened before an asset can be loaded.</summary>
    sealed class PendingBundles
    {
        public int Count;
    }

    readonly Dictionary<string, LoadedAssetBundle> bundleCache = [];
    readonly Dictionary<string, string[]> dependencyRecord = [];
    readonly Dictionary<string, AsyncLoadOp> assetAsyncLoadOps = [];
    BundleManifest? mAssetBundleManifest;

    /// <summary>Requests the last non-additive scene again. Null when that scene has been loaded.</summary>
    Action? repeatSceneRequest;

    HotFixFileMgr assetDatabase = HotFixFileMgr.Instance;

    /// <summary>
    /// Loader of the scene that is about to be replaced. Bundles that the next scene needs too are taken
    /// over from it instead of being read again.
    /// </summary>
    internal static AssetBundleLoader? Outgoing { get; set; }

    public IReadOnlyDictionary<string, LoadedAssetBundle> LoadedBundles => bundleCache;

    public BundleManifest? GetManifest() => mAssetBundleManifest;

    public void Initialize()
    {
        InitManifest();
        assetDatabase = HotFixFileMgr.Instance;
        // A reset may have closed the bundle from which a scene was being loaded. Request that scene again.
        repeatSceneRequest?.Invoke();
    }

    public void InitManifest()
    {
        var manifestBundle = LoadBundleInternal(GameConst.OsDir, referringBundle: null);
        mAssetBundleManifest = manifestBundle.IsOpen ? manifestBundle.LoadAsset<BundleManifest>(BundleManifest.AssetName) : null;
    }

    public bool GetAssetBundle(string name, out LoadedAssetBundle? bundle) => bundleCache.TryGetValue(name, out bundle);
    public void AddAssetBundle(string name, LoadedAssetBundle bundle) => bundleCache[name] = bundle;

    /// <summary>Returns whether the asset is being loaded asynchronously.</summary>
    internal bool IsLoading(string path) => assetAsyncLoadOps.ContainsKey(path);

    /// <summary>
    /// Opens a bundle and all bundles that it depends on. To keep it open, the caller adds a reference with
    /// <see cref="LoadedAssetBundle.BindBundle"/>.
    /// </summary>
    public LoadedAssetBundle LoadAssetBundle(string bundleName)
    {
        var bundle = LoadBundleInternal(bundleName, referringBundle: null);
        var dependencies = GetDependentBundles(bundleName, out var added);
        var referringBundle = added ? bundleName : null;
        for (var i = dependencies.Length - 1; i >= 0; i--) LoadBundleInternal(dependencies[i], referringBundle);
        return bundle;
    }

    public T? LoadAsset<T>(string path) where T : EngineObject => LoadAssetBundle(FindBundleName(path)).LoadAsset<T>(path);

    public void LoadAssetAsync(string path, Action<string, EngineObject?>? onLoad)
    {
        if (assetAsyncLoadOps.TryGetValue(path, out var operation))
        {
            operation.AssignEvent(onLoad);
            return;
        }
        var bundleName = FindBundleName(path);
        operation = new(path);
        // This callback has to run first. It removes the operation, so that a later callback that requests the same asset starts a
        // new load. Until then, IsLoading stays true.
        operation.AssignEvent((_, _) => RemoveOperation(operation));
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

    /// <summary>
    /// Releases the references that the asset and the referring bundle have on this bundle; null stands for none.
    /// Closes the bundle when no reference is left.
    /// </summary>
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
        Action requestAgain = () => LoadScene(levelName, isAdditive);
        if (!isAdditive) repeatSceneRequest = requestAgain;
        var path = (GameConst.GameScenesRelativeRootDir + levelName).ToLowerInvariant() + ".zorab";
        if (assetDatabase.GetAssetInfo(path) is null)
        {
            SwitchToScene(null);
            return false;
        }
        // If the scene is being warmed up, start a new load instead of joining that one: for a scene, only the
        // callback of the first request is called.
        assetAsyncLoadOps.Remove(path);
        LoadAssetAsync(path, (_, _) =>
        {
            // Read the scene before switching to it, which keeps the switch short.
            var sceneRequest = Bundle.LoadFoundAsync(path);
            if (sceneRequest is null) SwitchToScene(null);
            else sceneRequest.Completed += SwitchToScene;
        });
        return true;

        void SwitchToScene(AsyncOperation? sceneRequest)
        {
            // If another scene has been requested while this one was read, do not replace it with this older one.
            if (!isAdditive && repeatSceneRequest != requestAgain) return;
            Scenes.Load(levelName, isAdditive).Completed += _ =>
            {
                // The bundle keeps only weak references to its assets. This keeps the scene in memory until it is loaded.
                GC.KeepAlive(sceneRequest);
                if (repeatSceneRequest == requestAgain) repeatSceneRequest = null;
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
        var keptBundles = new HashSet<string>();
        foreach (var path in ResourcesMgr.Instance.softResetExclude)
        {
            if (assetDatabase.GetAssetInfo(path) is not { } record) continue;
            keptBundles.Add(record.assetBundleName);
            // Do not use GetDependentBundles here. It records that the bundle has references on its
            // dependencies, but a closed bundle has none yet.
            var dependencies = dependencyRecord.GetValueOrDefault(record.assetBundleName) ?? DependenciesOf(record.assetBundleName);
            keptBundles.UnionWith(dependencies);
        }
        foreach (var (name, bundle) in bundleCache)
        {
            if (keptBundles.Contains(name)) continue;
            bundle.Unload();
            bundleCache.Remove(name);
            dependencyRecord.Remove(name);
        }
        // Remove the loads whose bundle was closed, so that later requests do not join them.
        foreach (var operation in assetAsyncLoadOps.Values)
        {
            var bundleName = assetDatabase.GetAssetInfo(operation.assetPath)?.assetBundleName;
            if (bundleName is not null && keptBundles.Contains(bundleName)) continue;
            operation.Abandon();
            RemoveOperation(operation);
        }
    }

    public void Update() { }

    string FindBundleName(string path) =>
        assetDatabase.GetAssetInfo(path)?.assetBundleName ?? throw new KeyNotFoundException("no record tells which bundle holds it");

    Bundle? TakeFromOutgoing(string bundleName)
    {
        if (Outgoing is not { } outgoing) return null;
        // Compare the files, because an update may have brought a newer one.
        if (outgoing.FindFile(bundleName) != FindFile(bundleName)) return null;
        return outgoing.bundleCache.Remove(bundleName, out var bundle) ? bundle.assetBundle : null;
    }

    string FindFile(string bundleName) => (files ?? ResourcePathMgr.Instance.HotFixQuery).GetFullPath(bundleName);

    /// <param name="added">True for the first call since the bundle was opened. Only then does the bundle add references to its
    /// dependencies.</param>
    string[] GetDependentBundles(string bundleName, out bool added)
    {
        added = !dependencyRecord.TryGetValue(bundleName, out var dependencies);
        if (added)
        {
            dependencies = DependenciesOf(bundleName);
            dependencyRecord[bundleName] = dependencies;
        }
        return dependencies!;
    }

    string[] DependenciesOf(string bundleName) => mAssetBundleManifest == null ? [] : mAssetBundleManifest.DependenciesOf(bundleName);

    LoadedAssetBundle LoadBundleInternal(string bundleName, string? referringBundle)
    {
        if (bundleCache.TryGetValue(bundleName, out var bundle)) bundle.OnAsyncLoad();
        else
        {
            bundle = new LoadedAssetBundle(TakeFromOutgoing(bundleName) ?? Bundle.Open(FindFile(bundleName)));
            bundleCache.Add(bundleName, bundle);
        }
        bundle.BindBundle(referringBundle);
        return bundle;
    }

    LoadedAssetBundle OpenAsync(string bundleName, string? referringBundle)
    {
        if (!bundleCache.TryGetValue(bundleName, out var bundle))
        {
            var openBundle = TakeFromOutgoing(bundleName);
            bundle = openBundle is not null
                ? new LoadedAssetBundle(openBundle)
                : new LoadedAssetBundle(Bundle.OpenAsync(FindFile(bundleName)));
            bundleCache.Add(bundleName, bundle);
        }
        bundle.BindBundle(referringBundle);
        return bundle;
    }

    void OpenBundles(AsyncLoadOp operation, string bundleName, Action<string, EngineObject?>? onLoad)
    {
        var pending = new PendingBundles();
        LoadBundleAsyncInternal(bundleName, referringBundle: null, pending, OnAllOpen);
        var dependencies = GetDependentBundles(bundleName, out var added);
        var referringBundle = added ? bundleName : null;
        for (var i = dependencies.Length - 1; i >= 0; i--) LoadBundleAsyncInternal(dependencies[i], referringBundle, pending, OnAllOpen);
        if (pending.Count == 0) OnAllOpen();

        void OnAllOpen() => LoadAssetAsyncInternal(operation, bundleName, onLoad);
    }

    void LoadBundleAsyncInternal(string bundleName, string? referringBundle, PendingBundles pending, Action onAllOpen)
    {
        var bundle = OpenAsync(bundleName, referringBundle);
        if (bundle.asyncOp is not { } openOperation) return;
        pending.Count++;
        openOperation.Completed += _ =>
        {
            bundle.OnAsyncLoad();
            pending.Count--;
            if (pending.Count == 0) onAllOpen();
        };
    }

    void LoadAssetAsyncInternal(AsyncLoadOp operation, string bundleName, Action<string, EngineObject?>? onLoad)
    {
        // Stop if a reset has removed this operation in the meantime.
        if (!IsRunning(operation)) return;
        // Another user may have closed the bundle while it was being opened, and somebody may be
        // opening it again. Start over in both cases.
        if (!bundleCache.TryGetValue(bundleName, out var bundle) || bundle.asyncOp is not null)
        {
            OpenBundles(operation, bundleName, onLoad);
            return;
        }
        if (!bundle.IsOpen)
        {
            // Add a reference although the load failed. When the caller releases it, the bundle is removed, and
            // the next load tries to open the file again.
            bundle.BindBundle(bundleName);
            operation.Answer(null);
            return;
        }
        if (bundle.assetBundle!.HoldsScenes)
        {
            // Scenes are loaded by their name later. Here it is enough that the bundle is open.
            RemoveOperation(operation);
            bundle.BindBundle(bundleName);
            onLoad?.Invoke(operation.assetPath, null);
            return;
        }
        operation.AssignOp(bundle.LoadAssetAsync(operation.assetPath));
    }

    bool IsRunning(AsyncLoadOp operation) =>
        assetAsyncLoadOps.TryGetValue(operation.assetPath, out var current) && current == operation;

    void RemoveOperation(AsyncLoadOp operation)
    {
        if (IsRunning(operation)) assetAsyncLoadOps.Remove(operation.assetPath);
    }
}
