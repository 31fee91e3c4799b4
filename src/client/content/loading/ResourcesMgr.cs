using System.Runtime.CompilerServices;
using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Loads assets by path, counts the references to them, and unloads assets that have had no references for a while.</summary>
public sealed class ResourcesMgr
{
    /// <summary>A cached asset with the number of references to it.</summary>
    public sealed class AssetProxy(EngineObject asset)
    {
        public EngineObject asset { get; } = asset;

        /// <summary>Number of references: one from the cache itself and one from each user.</summary>
        public int referCount = 1;

        /// <summary>Game time at which the asset was cached or last released. Loading it again does not change this time.</summary>
        public float lastUsed = Clock.GameTime;

        /// <summary>Objects of other types that were loaded from the same file. They share the references of this entry.</summary>
        internal readonly List<EngineObject> otherObjects = [];
    }

    const float DefaultIdleTime = 15f;

    /// <summary>Seconds until an asset without references is unloaded. With 0 or less, assets are never unloaded.</summary>
    public static float assetUnloadTime = DefaultIdleTime;

    /// <summary>Seconds until an unused instance in a pool is destroyed. With 0 or less, instances are never destroyed.</summary>
    public static float instanceDestroyTime = DefaultIdleTime;

    /// <summary>Seconds until a pool without instances is removed. With 0 or less, pools are never removed.</summary>
    public static float poolDeinitTime = DefaultIdleTime;

    /// <summary>Number of assets that have to be unloaded before their memory is freed by a garbage collection.</summary>
    public static int unloadUnusedCount = 10;

    /// <summary>Shortest time between two garbage collections, in seconds.</summary>
    public static float unloadUnusedTime = 120f;

    /// <summary>True when shared pools may destroy all their unused instances. Otherwise, they keep some of them for later use.</summary>
    public static bool unloadAllCache;

    static ResourcesMgr? instance;

    static ResourcesMgr() => App.RunEnded += Forget;

    /// <summary>The cached assets by path.</summary>
    readonly Dictionary<string, AssetProxy> assetCache = new(1024);

    /// <summary>The cache entry of each loaded object. Objects of the same file share one entry.</summary>
    readonly Dictionary<EngineObject, AssetProxy> assetCacheRef = new(1024);

    /// <summary>Paths that <see cref="Update"/> removes from the cache. The list is reused in every frame.</summary>
    readonly List<string> removedAsset = new(8);
    IAssetLoader mLoader = null!;
    HotFixFileMgr assetRecordManager = null!;

    /// <summary>Game time of the last garbage collection that <see cref="Update"/> has requested.</summary>
    float lastUnloadUnused;

    /// <summary>Number of assets that were unloaded since the last garbage collection.</summary>
    int unloadAssetCount;

    public static ResourcesMgr Instance
    {
        get
        {
            if (instance is null)
            {
                instance = new ResourcesMgr();
                instance.Init();
            }
            return instance;
        }
    }

    public IReadOnlyDictionary<string, AssetProxy> LoadedAssets => assetCache;

    /// <summary>Paths of the assets that the next <see cref="SoftReset"/> keeps.</summary>
    internal HashSet<string> softResetExclude { get; } = [];

    public IAssetLoader GetLoader() => mLoader;

    /// <summary>Returns the cached asset or loads it. If that fails, logs an error and returns null.</summary>
    /// <param name="autoRef">Adds a reference for the caller, who releases it with <see cref="Unload(string)"/>.</param>
    public T? Load<T>(string path, bool autoRef) where T : EngineObject
    {
        assetCache.TryGetValue(path, out var proxy);
        var asset = proxy?.asset as T;
        // The asset is null if the file is not cached, or if the cached object of this file has another type.
        if (asset == null)
        {
            asset = LoadNew<T>(path);
            if (asset is null) return null;
            assetCacheRef.TryGetValue(asset, out proxy);
        }
        if (autoRef && proxy is not null) proxy.referCount++;
        return asset;
    }

    /// <summary>
    /// Loads an asset in the background and passes it to the callback, or null if loading fails. The callback runs immediately if the asset
    /// is cached, and never if the load cannot start. A caller that keeps the asset has to call <see cref="AddRef"/>.
    /// </summary>
    public void LoadAsync<T>(string path, Action<T?>? onLoaded) where T : EngineObject
    {
        RemoveIfDestroyed(path);
        if (GetAsset<T>(path) is { } cached)
        {
            onLoaded?.Invoke(cached);
            return;
        }
        // A request that joins a running load shares the reference that this load adds to the bundle.
        var joinsRunningLoad = IsLoading(path);
        try { mLoader.LoadAssetAsync(path, (_, asset) => OnLoaded(path, asset, joinsRunningLoad, onLoaded)); }
        catch (Exception exception) { DebugUtil.LogE($"LoadAsync failed: {path}. Error: {exception.Message}."); }
    }

    /// <summary>
    /// Returns true while the asset is being loaded in the background. If a load could not even start, this is false and its callback never
    /// runs.
    /// </summary>
    internal bool IsLoading(string path) => (mLoader as AssetBundleLoader)?.IsLoading(path) == true;

    /// <summary>Loads an asset over several frames. The caller runs the returned steps. Not used by the client.</summary>
    /// <param name="asset">
    /// An object that the caller already has for this path, or null. Only this object is added to the cache, at the end. The object that
    /// the steps load is not cached.
    /// </param>
    public IEnumerator<Wait> LoadAsyncIter<T>(string path, T? asset) where T : EngineObject
    {
        var steps = mLoader.LoadAssetAsync(path, asset);
        while (steps.MoveNext()) yield return steps.Current;
        if (asset != null) AddAsset(path, asset);
    }

    /// <summary>Returns an asset if it is cached, else null.</summary>
    public T? GetAsset<T>(string path) where T : EngineObject => assetCache.TryGetValue(path, out var proxy) ? proxy.asset as T : null;

    public AssetProxy? GetAssetProxy(string path) => assetCache.GetValueOrDefault(path);

    /// <summary>
    /// Adds a reference, which keeps the asset loaded until it is released with <see cref="Unload(EngineObject)"/>. Returns false if the
    /// asset is not cached.
    /// </summary>
    public bool AddRef<T>(T obj) where T : EngineObject
    {
        if (!assetCacheRef.TryGetValue(obj, out var proxy)) return false;
        proxy.referCount++;
        return true;
    }

    /// <summary>
    /// Releases one reference. The asset is unloaded later, if it is not used again within <see cref="assetUnloadTime"/>.
    /// </summary>
    public void Unload(string path)
    {
        if (assetCache.TryGetValue(path, out var proxy)) Release(proxy);
    }

    public void Unload(EngineObject? obj)
    {
        if (obj is not null && assetCacheRef.TryGetValue(obj, out var proxy)) Release(proxy);
    }

    /// <summary>Adds an asset to the cache, unless there is already one with this path.</summary>
    public void AddAsset(string path, EngineObject asset)
    {
        var proxy = new AssetProxy(asset);
        if (assetCache.TryAdd(path, proxy)) assetCacheRef[asset] = proxy;
    }

    public void LoadScene(string name) => mLoader.LoadScene(name, false);

    public void UnloadAll()
    {
        Clear();
        (mLoader as AssetBundleLoader)?.UnloadAll();
    }

    /// <summary>Makes the next <see cref="SoftReset"/> keep this asset.</summary>
    public void AddSoftResetExclude(string path) => softResetExclude.Add(path);

    /// <summary>Makes the next <see cref="SoftReset"/> keep all assets that are cached now.</summary>
    public void SetResetExcludeAsset()
    {
        softResetExclude.Clear();
        softResetExclude.UnionWith(assetCache.Keys);
    }

    /// <summary>
    /// Called after a patch. Drops all cached assets except the excluded ones, then reads the asset records and the bundle manifest again.
    /// The exclusions apply only once.
    /// </summary>
    public void SoftReset()
    {
        foreach (var (path, proxy) in assetCache)
        {
            if (softResetExclude.Contains(path)) continue;
            assetCache.Remove(path);        // A dictionary allows this inside a loop.
            RemoveObjects(proxy);
        }
        mLoader.Reset();
        softResetExclude.Clear();
        assetRecordManager.Reload();
        mLoader.Initialize();
    }

    /// <summary>Works like <see cref="SoftReset"/>, but keeps no asset.</summary>
    public void HardReset()
    {
        softResetExclude.Clear();
        SoftReset();
    }

    /// <summary>Empties the cache, resets the loader, and reads the asset records again.</summary>
    public void Reset()
    {
        Clear();
        mLoader.Reset();
        assetRecordManager.Reload();
        mLoader.Initialize();
    }

    /// <summary>Called once per frame. Unloads assets that have had no references for <see cref="assetUnloadTime"/> seconds.</summary>
    public void Update()
    {
        mLoader.Update();
        if (assetUnloadTime <= 0f) return;
        var now = Clock.GameTime;
        removedAsset.Clear();
        foreach (var (path, proxy) in assetCache)
        {
            // The cache itself has one reference.
            var isInUse = proxy.referCount > 1;
            if (isInUse || now - proxy.lastUsed <= assetUnloadTime) continue;
            removedAsset.Add(path);
            RemoveObjects(proxy);
            mLoader.Unload(path);
            unloadAssetCount++;
        }
        foreach (var path in removedAsset) assetCache.Remove(path);

        // Free the memory only when enough assets were unloaded, and not too often, because this takes time.
        if (now - lastUnloadUnused < unloadUnusedTime || unloadAssetCount < unloadUnusedCount) return;
        Bundle.CollectUnused();
        unloadAssetCount = 0;
        lastUnloadUnused = now;
    }

    /// <summary>
    /// Makes the quality level set how long unused assets and instances are kept. This runs when the program starts, because the level can
    /// be set before this class is first used.
    /// </summary>
    [ModuleInitializer]
    internal static void FollowQualityLevel() => FeatureAsset.IntervalChanged = static seconds =>
    {
        assetUnloadTime = seconds;
        instanceDestroyTime = seconds;
    };

    /// <summary>Unloads everything and discards the instance, so that the next use starts as in a new process.</summary>
    internal static void Forget()
    {
        assetUnloadTime = DefaultIdleTime;
        instanceDestroyTime = DefaultIdleTime;
        poolDeinitTime = DefaultIdleTime;
        unloadAllCache = false;
        if (instance is null) return;
        instance.UnloadAll();
        instance = null;
    }

    void Init()
    {
        mLoader = LoaderConfig.CurrentLoadMode == LoaderMode.AssetBundleLoader ? new AssetBundleLoader() : new AssetResourceLoader();
        mLoader.Initialize();
        assetRecordManager = HotFixFileMgr.Instance;
        assetRecordManager.Reload();
    }

    /// <summary>Loads an asset that is not cached as an object of this type. If that fails, logs an error and returns null.</summary>
    T? LoadNew<T>(string path) where T : EngineObject
    {
        RemoveIfDestroyed(path);
        PerformanceTracker.Instance?.AddTag("LoadAsset", autoRemoveOnNextFrame: true);
        try
        {
            if (mLoader.LoadAsset<T>(path) is { } asset)
            {
                // The file already has a cache entry if an object of another type was loaded from it. All its objects share this entry.
                if (assetCache.TryGetValue(path, out var proxy)) AddToEntry(path, proxy, asset);
                else AddAsset(path, asset);
                return asset;
            }
            DebugUtil.LogE($"LoadAssetFailed: {path}");
        }
        catch (Exception exception) { DebugUtil.LogE($"Load failed: {path}. Error: {exception.Message}."); }
        // Release the reference that the failed load has added: there is no cache entry that would release it later.
        mLoader.Unload(path);
        return null;
    }

    /// <summary>
    /// Adds an object to the existing cache entry of its file. A file can contain objects of several types, which share one entry.
    /// </summary>
    void AddToEntry(string path, AssetProxy proxy, EngineObject asset)
    {
        // The entry already has a reference to the bundle, so release the one that this load has added.
        mLoader.Unload(path);
        if (assetCacheRef.TryAdd(asset, proxy)) proxy.otherObjects.Add(asset);
    }

    /// <summary>Removes all objects of a cache entry from <see cref="assetCacheRef"/>.</summary>
    void RemoveObjects(AssetProxy proxy)
    {
        assetCacheRef.Remove(proxy.asset);
        foreach (var other in proxy.otherObjects) assetCacheRef.Remove(other);
    }

    /// <summary>Removes the asset from the cache if it has been destroyed elsewhere.</summary>
    void RemoveIfDestroyed(string path)
    {
        if (!assetCache.TryGetValue(path, out var proxy) || proxy.asset.IsAlive()) return;
        assetCache.Remove(path);
        RemoveObjects(proxy);
        mLoader.Unload(path);
    }

    /// <summary>Handles the end of a load in the background: adds the asset to the cache and calls the callback.</summary>
    /// <param name="joinedRunningLoad">
    /// True if an earlier request had already started to load this asset. Only that first request has a reference to the bundle.
    /// </param>
    void OnLoaded<T>(string path, EngineObject? asset, bool joinedRunningLoad, Action<T?>? onLoaded) where T : EngineObject
    {
        if (!joinedRunningLoad)
        {
            if (asset == null) DebugUtil.LogE($"LoadAssetFailed: {path}");
            // A cache entry stands for one reference to the bundle. If this load failed or another load has already added the entry,
            // release the extra reference.
            if (asset == null || assetCache.ContainsKey(path)) mLoader.Unload(path);
        }
        // If there is already an entry, AddAsset changes nothing.
        if (asset != null) AddAsset(path, asset);
        onLoaded?.Invoke(asset as T);
    }

    void Clear()
    {
        assetCache.Clear();
        assetCacheRef.Clear();
    }

    /// <summary>Releases one reference.</summary>
    static void Release(AssetProxy proxy)
    {
        proxy.lastUsed = Clock.GameTime;
        proxy.referCount--;
    }
}
