using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>
/// Loads assets and scenes from bundles. A bundle stays open as long as one of its assets, or another bundle that depends on it, is in use.
/// </summary>
/// <param name="files">Finds the files of the bundles. By default, these are the patched files first and then those of the package.</param>
public sealed class AssetBundleLoader(IResourcePathQuery? files = null) : IAssetLoader
{
    /// <summary>A running load of one asset, with the callbacks of everyone who waits for the asset.</summary>
    public sealed class AsyncLoadOp(string assetPath)
    {
        public string assetPath { get; } = assetPath;

        /// <summary>The request for the asset itself, or null while its bundles are still being opened.</summary>
        public AssetRequest? asyncOp { get; private set; }

        public event Action<string, EngineObject?>? OnLoadEvent;

        /// <summary>Adds a callback.</summary>
        public void AssignEvent(Action<string, EngineObject?>? onLoad) => OnLoadEvent += onLoad;

        /// <summary>Sets the request that reads the asset. When it is complete, the callbacks are called.</summary>
        public void AssignOp(AssetRequest request)
        {
            asyncOp = request;
            request.Completed += _ => Answer(request.Get<EngineObject>());
        }

        /// <summary>
        /// Removes all callbacks, because the bundle was closed. A callback could otherwise release the reference that this load has added
        /// to the bundle, although that reference no longer exists.
        /// </summary>
        internal void Abandon() => OnLoadEvent = null;

        /// <summary>Calls all callbacks with the asset, or with null if the load has failed.</summary>
        internal void Answer(EngineObject? asset)
        {
            // Remove the callbacks first, so that each of them is called only once.
            var callbacks = OnLoadEvent;
            OnLoadEvent = null;
            callbacks?.Invoke(assetPath, asset);
        }
    }

    /// <summary>Counts the bundles that are still being opened for one asset.</summary>
    sealed class PendingBundles
    {
        public int Count;
    }

    /// <summary>Ending of the paths of scenes.</summary>
    const string SceneExtension = ".zorab";

    /// <summary>The open bundles by name, including those that are being opened.</summary>
    readonly Dictionary<string, LoadedAssetBundle> bundleCache = [];

    /// <summary>For each open bundle, the bundles on which it has a reference because it depends on them.</summary>
    readonly Dictionary<string, string[]> dependencyRecord = [];

    /// <summary>The running loads by asset path.</summary>
    readonly Dictionary<string, AsyncLoadOp> assetAsyncLoadOps = [];
    BundleManifest? mAssetBundleManifest;

    /// <summary>Repeats the latest request for a scene that replaces the current one. Null when no such request is running.</summary>
    Action? latestSceneRequest;

    HotFixFileMgr assetDatabase = HotFixFileMgr.Instance;

    /// <summary>
    /// The loader of the scene that is about to be replaced. The next scene takes over the bundles that it also needs, instead of reading
    /// them again.
    /// </summary>
    internal static AssetBundleLoader? Outgoing { get; set; }

    public IReadOnlyDictionary<string, LoadedAssetBundle> LoadedBundles => bundleCache;

    public BundleManifest? GetManifest() => mAssetBundleManifest;

    /// <summary>Prepares the loader at the start and again after each reset: reads the manifest, which a patch may have replaced.</summary>
    public void Initialize()
    {
        InitManifest();
        assetDatabase = HotFixFileMgr.Instance;
        // A reset may have closed the bundle from which a scene was being loaded. Request that scene again.
        latestSceneRequest?.Invoke();
    }

    /// <summary>Reads the manifest, which lists the dependencies of all bundles.</summary>
    public void InitManifest()
    {
        var manifestBundle = LoadBundleInternal(GameConst.OsDir, referringBundle: null);
        mAssetBundleManifest = manifestBundle.IsOpen ? manifestBundle.LoadAsset<BundleManifest>(BundleManifest.AssetName) : null;
    }

    public bool GetAssetBundle(string name, out LoadedAssetBundle? bundle) => bundleCache.TryGetValue(name, out bundle);
    public void AddAssetBundle(string name, LoadedAssetBundle bundle) => bundleCache[name] = bundle;

    /// <summary>Returns true when the asset is being loaded asynchronously.</summary>
    internal bool IsLoading(string path) => assetAsyncLoadOps.ContainsKey(path);

    /// <summary>
    /// Opens a bundle and all bundles that it depends on. To keep it open, the caller adds a reference with
    /// <see cref="LoadedAssetBundle.BindBundle"/>.
    /// </summary>
    public LoadedAssetBundle LoadAssetBundle(string bundleName)
    {
        var bundle = LoadBundleInternal(bundleName, referringBundle: null);
        var dependencies = GetDependentBundles(bundleName, out var isFirstRequest);
        // A bundle adds only one reference to each dependency, however often it is requested.
        var referringBundle = isFirstRequest ? bundleName : null;
        for (var i = dependencies.Length - 1; i >= 0; i--) LoadBundleInternal(dependencies[i], referringBundle);
        return bundle;
    }

    public T? LoadAsset<T>(string path) where T : EngineObject => LoadAssetBundle(FindBundleName(path)).LoadAsset<T>(path);

    /// <summary>
    /// Loads an asset in the background and passes it to the callback. If the asset is already being loaded, the callback joins that load.
    /// </summary>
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
        // The operation calls onLoad when it has loaded an asset. For a scene, OpenBundles removes the operation and calls onLoad itself.
        OpenBundles(operation, bundleName, onSceneBundleOpen: onLoad);
    }

    public IEnumerator<Wait> LoadAssetAsync<T>(string path, T? asset) where T : EngineObject
    {
        LoadAssetAsync(path, null);
        while (IsLoading(path)) yield return Wait.Frame;
    }

    public bool Unload(string path)
    {
        if (assetDatabase.GetAssetInfo(path) is not { } record) return false;
        UnloadAssetBundle(record.assetBundleName, path, referringBundle: null);
        return true;
    }

    /// <summary>
    /// Releases the references that the asset and the referring bundle have on this bundle; null stands for none. Closes the bundle when no
    /// reference is left.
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

    /// <summary>Releases the references that a closed bundle had on the bundles on which it depends.</summary>
    public void UnloadDependecies(string bundleName)
    {
        if (!dependencyRecord.TryGetValue(bundleName, out var dependencies)) return;
        for (var i = dependencies.Length - 1; i >= 0; i--) UnloadAssetBundle(dependencies[i], assetPath: null, bundleName);
        dependencyRecord.Remove(bundleName);
    }

    /// <summary>
    /// Starts to load a scene in the background. If the scene is in no bundle, it is loaded from the files of the package, and the result
    /// is false.
    /// </summary>
    /// <param name="isAdditive">Adds the objects of the scene to the current one instead of replacing it.</param>
    public bool LoadScene(string levelName, bool isAdditive)
    {
        Action thisRequest = () => LoadScene(levelName, isAdditive);
        // Store a request that replaces the current scene. If a reset closes the bundle during the load, Initialize repeats the request. Do
        // not store an additive request, because changing latestSceneRequest would cancel a running replacement.
        if (!isAdditive) latestSceneRequest = thisRequest;
        var path = (GameConst.GameScenesRelativeRootDir + levelName).ToLowerInvariant() + SceneExtension;
        if (assetDatabase.GetAssetInfo(path) is null)
        {
            SwitchToScene(null);
            return false;
        }
        // The load of a scene calls only the callback with which it was started, not those that have joined it. So remove a running load
        // of this scene, and start a new one.
        assetAsyncLoadOps.Remove(path);
        LoadAssetAsync(path, (_, _) =>
        {
            // For a scene, LoadAssetAsync has only opened the bundle. Read the scene now, so that the switch to it is short.
            var sceneRequest = Bundle.LoadFoundAsync(path);
            if (sceneRequest is null) SwitchToScene(null);
            else sceneRequest.Completed += SwitchToScene;
        });
        return true;

        // Replaces or extends the current scene. The request has read the new scene from its bundle, or is null if there is none.
        void SwitchToScene(AsyncOperation? sceneRequest)
        {
            // While this scene was read, another one may have been requested. Do not replace that one with this older one.
            if (!isAdditive && latestSceneRequest != thisRequest) return;
            Scenes.Load(levelName, isAdditive).Completed += _ =>
            {
                // The bundle keeps only weak references to its assets. This keeps the scene in memory until it is loaded.
                GC.KeepAlive(sceneRequest);
                if (latestSceneRequest == thisRequest) latestSceneRequest = null;
            };
        }
    }

    /// <summary>Closes all bundles and cancels all running loads.</summary>
    public void UnloadAll()
    {
        foreach (var bundle in bundleCache.Values) bundle.Unload();
        foreach (var operation in assetAsyncLoadOps.Values) operation.Abandon();
        bundleCache.Clear();
        dependencyRecord.Clear();
        assetAsyncLoadOps.Clear();
    }

    /// <summary>Closes all bundles, except those with assets that the soft reset has to keep.</summary>
    public void Reset()
    {
        var keptBundles = new HashSet<string>();
        foreach (var path in ResourcesMgr.Instance.softResetExclude)
        {
            if (assetDatabase.GetAssetInfo(path) is not { } record) continue;
            keptBundles.Add(record.assetBundleName);
            // The bundle may not be open. GetDependentBundles would then record references that do not exist, so do not use it here.
            var dependencies = dependencyRecord.GetValueOrDefault(record.assetBundleName) ?? DependenciesOf(record.assetBundleName);
            keptBundles.UnionWith(dependencies);
        }
        // A dictionary allows removing entries inside a loop.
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

    /// <summary>
    /// Returns the name of the bundle that contains an asset. Throws an exception if the asset records do not list the asset.
    /// </summary>
    string FindBundleName(string path) =>
        assetDatabase.GetAssetInfo(path)?.assetBundleName ?? throw new KeyNotFoundException("the asset records do not list this path");

    /// <summary>Takes an open bundle over from the loader of the last scene. Returns null if that loader does not have it.</summary>
    Bundle? TakeFromOutgoing(string bundleName)
    {
        if (Outgoing is not { } outgoing) return null;
        // Compare the files, because an update may have brought a newer one.
        if (outgoing.FindFile(bundleName) != FindFile(bundleName)) return null;
        return outgoing.bundleCache.Remove(bundleName, out var bundle) ? bundle.assetBundle : null;
    }

    /// <summary>Returns the path of the file that contains a bundle.</summary>
    string FindFile(string bundleName) => (files ?? ResourcePathMgr.Instance.HotFixQuery).GetFullPath(bundleName);

    /// <summary>Returns all bundles on which a bundle depends.</summary>
    /// <param name="added">
    /// True for the first call since the bundle was opened, which adds the dependencies to <see cref="dependencyRecord"/>. Only then does
    /// the bundle add references to them.
    /// </param>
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

    /// <summary>Opens a bundle immediately, or finishes opening it. If a referring bundle is given, a reference is added for it.</summary>
    LoadedAssetBundle LoadBundleInternal(string bundleName, string? referringBundle)
    {
        if (bundleCache.TryGetValue(bundleName, out var bundle))
        {
            // The bundle may still be opening in the background. Wait until it is open.
            bundle.OnAsyncLoad();
        }
        else
        {
            // The loader of the last scene may still have this bundle open. Only read the file if it does not.
            bundle = new LoadedAssetBundle(TakeFromOutgoing(bundleName) ?? Bundle.Open(FindFile(bundleName)));
            bundleCache.Add(bundleName, bundle);
        }
        bundle.BindBundle(referringBundle);
        return bundle;
    }

    /// <summary>
    /// Starts to open a bundle in the background, unless it is already open. If a referring bundle is given, a reference is added for it.
    /// </summary>
    LoadedAssetBundle OpenAsync(string bundleName, string? referringBundle)
    {
        if (!bundleCache.TryGetValue(bundleName, out var bundle))
        {
            // The loader of the last scene may still have this bundle open. Only read the file if it does not.
            var openBundle = TakeFromOutgoing(bundleName);
            bundle = openBundle is not null
                ? new LoadedAssetBundle(openBundle)
                : new LoadedAssetBundle(Bundle.OpenAsync(FindFile(bundleName)));
            bundleCache.Add(bundleName, bundle);
        }
        bundle.BindBundle(referringBundle);
        return bundle;
    }

    /// <summary>Opens the bundle of an asset and all bundles on which it depends, and then loads the asset.</summary>
    /// <param name="onSceneBundleOpen">
    /// Called if the bundle contains scenes. Scenes are loaded later, so the callbacks of the operation, which expect an asset, are then
    /// not called.
    /// </param>
    void OpenBundles(AsyncLoadOp operation, string bundleName, Action<string, EngineObject?>? onSceneBundleOpen)
    {
        var pending = new PendingBundles();
        LoadBundleAsyncInternal(bundleName, referringBundle: null, pending, OnAllOpen);
        var dependencies = GetDependentBundles(bundleName, out var isFirstRequest);
        // A bundle adds only one reference to each dependency, however often it is requested.
        var referringBundle = isFirstRequest ? bundleName : null;
        for (var i = dependencies.Length - 1; i >= 0; i--) LoadBundleAsyncInternal(dependencies[i], referringBundle, pending, OnAllOpen);
        // If all bundles were open already, none of these calls has called OnAllOpen.
        if (pending.Count == 0) OnAllOpen();

        void OnAllOpen() => LoadAssetAsyncInternal(operation, bundleName, onSceneBundleOpen);
    }

    /// <summary>
    /// Starts to open one of the bundles that an asset needs, and counts it as pending. When the last pending bundle is open, calls
    /// <paramref name="onAllOpen"/>. Bundles that are open already are not counted. If this is true for all of them,
    /// <see cref="OpenBundles"/> calls <paramref name="onAllOpen"/>.
    /// </summary>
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

    /// <summary>Loads an asset whose bundles have been opened.</summary>
    /// <inheritdoc cref="OpenBundles"/>
    void LoadAssetAsyncInternal(AsyncLoadOp operation, string bundleName, Action<string, EngineObject?>? onSceneBundleOpen)
    {
        // Stop if a reset has removed this operation in the meantime.
        if (!IsRunning(operation)) return;
        // While the bundle was being opened, other code may have closed it, and may even have started to open it again. Open all bundles
        // again in both cases.
        if (!bundleCache.TryGetValue(bundleName, out var bundle) || bundle.asyncOp is not null)
        {
            OpenBundles(operation, bundleName, onSceneBundleOpen);
            return;
        }
        if (!bundle.IsOpen)
        {
            // Add a reference although the load failed. When the caller releases it, the bundle is removed, and the next load tries to open
            // the file again.
            bundle.BindBundle(bundleName);
            operation.Answer(null);
            return;
        }
        if (bundle.assetBundle!.HoldsScenes)
        {
            RemoveOperation(operation);
            // Add a reference to the bundle, which keeps it open until the scene is loaded.
            bundle.BindBundle(bundleName);
            onSceneBundleOpen?.Invoke(operation.assetPath, null);
            return;
        }
        operation.AssignOp(bundle.LoadAssetAsync(operation.assetPath));
    }

    /// <summary>Returns true when this operation is still the current load of its asset.</summary>
    bool IsRunning(AsyncLoadOp operation) =>
        assetAsyncLoadOps.TryGetValue(operation.assetPath, out var current) && current == operation;

    void RemoveOperation(AsyncLoadOp operation)
    {
        if (IsRunning(operation)) assetAsyncLoadOps.Remove(operation.assetPath);
    }
}
