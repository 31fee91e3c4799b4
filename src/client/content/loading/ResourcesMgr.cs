using System.Runtime.CompilerServices;
using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Loads assets by their path, counts who holds them, and unloads those that nobody has held for a while.</summary>
public sealed class ResourcesMgr
{
    /// <summary>A cached asset.</summary>
    public sealed class AssetProxy(EngineObject asset)
    {
        public EngineObject asset { get; } = asset;

        /// <summary>The cache's own hold and one for each holder outside.</summary>
        public int referCount = 1;

        /// <summary>Game time of the making or of the last release; further loads do not count.</summary>
        public float lastUsed = Clock.GameTime;
    }

    /// <summary>Seconds until an asset that nobody holds is unloaded; 0 or less keeps all.</summary>
    public static float assetUnloadTime = 15f;

    /// <summary>Seconds until a pooled instance that nobody uses is destroyed.</summary>
    public static float instanceDestroyTime = 15f;

    /// <summary>Seconds until a pool that nobody uses is given up.</summary>
    public static float poolDeinitTime = 15f;

    /// <summary>So many assets must have been unloaded, and so much time passed, before memory is swept again.</summary>
    public static int unloadUnusedCount = 10;
    public static float unloadUnusedTime = 120f;

    /// <summary>The shared pools keep no free instances.</summary>
    public static bool unloadAllCache;

    static ResourcesMgr? instance;

    static ResourcesMgr() => App.RunEnded += Forget;

    readonly Dictionary<string, AssetProxy> assetCache = new(1024);
    readonly Dictionary<EngineObject, AssetProxy> assetCacheRef = new(1024);
    readonly List<string> removedAsset = new(8);
    IAssetLoader mLoader = null!;
    HotFixFileMgr assetRecordManager = null!;
    float lastUnloadUnused;
    int unloadAssetCount;

    public static ResourcesMgr Instance
    {
        get
        {
            if (instance is null) (instance = new()).Init();
            return instance;
        }
    }

    public IReadOnlyDictionary<string, AssetProxy> LoadedAssets => assetCache;

    /// <summary>The paths that the next soft reset keeps.</summary>
    internal HashSet<string> softResetExclude { get; } = [];

    public IAssetLoader GetLoader() => mLoader;

    /// <summary>Null, and a log entry, where the asset cannot be had.</summary>
    /// <param name="autoRef">Takes a reference for the caller, who gives it back with <see cref="Unload(string)"/>.</param>
    public T? Load<T>(string path, bool autoRef) where T : EngineObject
    {
        if (!assetCache.TryGetValue(path, out var proxy) || proxy.asset is not T asset || asset == null)
        {
            if (LoadNew<T>(path) is not { } loaded) return null;
            asset = loaded;
            assetCacheRef.TryGetValue(asset, out proxy);
        }
        if (autoRef && proxy is not null) proxy.referCount++;
        return asset;
    }

    /// <summary>A cached asset is handed over at once. Whoever keeps the asset adds a reference.</summary>
    public void LoadAsync<T>(string path, Action<T?>? onLoaded) where T : EngineObject
    {
        DropDestroyed(path);
        if (GetAsset<T>(path) is { } cached)
        {
            onLoaded?.Invoke(cached);
            return;
        }
        // whoever joins a load on its way shares its hold too
        var joins = IsLoading(path);
        try { mLoader.LoadAssetAsync(path, (_, asset) => OnLoaded(path, asset, joins, onLoaded)); }
        catch (Exception exception) { DebugUtil.LogE($"LoadAsync failed: {path}. Error: {exception.Message}."); }
    }

    /// <summary>Whether somebody waits for the asset: a load that could not even start is answered by nobody.</summary>
    internal bool IsLoading(string path) => (mLoader as AssetBundleLoader)?.IsLoading(path) == true;

    /// <summary>Loads in steps over several frames.</summary>
    public IEnumerator<Wait> LoadAsyncIter<T>(string path, T? asset) where T : EngineObject
    {
        var steps = mLoader.LoadAssetAsync(path, asset);
        while (steps.MoveNext()) yield return steps.Current;
        if (asset != null) AddAsset(path, asset);
    }

    public T? GetAsset<T>(string path) where T : EngineObject => assetCache.TryGetValue(path, out var proxy) ? proxy.asset as T : null;

    public AssetProxy? GetAssetProxy(string path) => assetCache.GetValueOrDefault(path);

    public bool AddRef<T>(T obj) where T : EngineObject
    {
        if (!assetCacheRef.TryGetValue(obj, out var proxy)) return false;
        proxy.referCount++;
        return true;
    }

    /// <summary>Gives back one reference. The asset itself goes later, when nobody has come back for it.</summary>
    public void Unload(string path)
    {
        if (assetCache.TryGetValue(path, out var proxy)) Release(proxy);
    }

    public void Unload(EngineObject? obj)
    {
        if (obj is not null && assetCacheRef.TryGetValue(obj, out var proxy)) Release(proxy);
    }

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

    public void AddSoftResetExclude(string path) => softResetExclude.Add(path);

    /// <summary>The next soft reset keeps all that is cached now.</summary>
    public void SetResetExcludeAsset()
    {
        softResetExclude.Clear();
        softResetExclude.UnionWith(assetCache.Keys);
    }

    /// <summary>After a patch: drops all content but what is excluded, once, and reads the lists anew.</summary>
    public void SoftReset()
    {
        foreach (var (path, proxy) in assetCache)
        {
            if (softResetExclude.Contains(path)) continue;
            assetCache.Remove(path);
            assetCacheRef.Remove(proxy.asset);
        }
        mLoader.Reset();
        softResetExclude.Clear();
        assetRecordManager.Reload();
        mLoader.Initialize();
    }

    public void HardReset()
    {
        softResetExclude.Clear();
        SoftReset();
    }

    public void Reset()
    {
        Clear();
        mLoader.Reset();
        assetRecordManager.Reload();
        mLoader.Initialize();
    }

    /// <summary>One step, each frame.</summary>
    public void Update()
    {
        mLoader.Update();
        if (assetUnloadTime <= 0f) return;
        var now = Clock.GameTime;
        removedAsset.Clear();
        foreach (var (path, proxy) in assetCache)
        {
            if (proxy.referCount > 1 || now - proxy.lastUsed <= assetUnloadTime) continue;
            removedAsset.Add(path);
            assetCacheRef.Remove(proxy.asset);
            mLoader.Unload(path);
            unloadAssetCount++;
        }
        foreach (var path in removedAsset) assetCache.Remove(path);

        if (now - lastUnloadUnused < unloadUnusedTime || unloadAssetCount < unloadUnusedCount) return;
        Bundle.CollectUnused();
        unloadAssetCount = 0;
        lastUnloadUnused = now;
    }

    /// <summary>As the program begins: a level may be chosen before anybody loads something.</summary>
    [ModuleInitializer]
    internal static void HearOfQuality() => FeatureAsset.IntervalChanged = static seconds => assetUnloadTime = instanceDestroyTime = seconds;

    /// <summary>Makes the next use start from nothing, as a new process would.</summary>
    internal static void Forget()
    {
        assetUnloadTime = instanceDestroyTime = poolDeinitTime = 15f;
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

    T? LoadNew<T>(string path) where T : EngineObject
    {
        DropDestroyed(path);
        PerformanceTracker.Instance?.AddTag("LoadAsset", autoRemoveOnNextFrame: true);
        try
        {
            if (mLoader.LoadAsset<T>(path) is { } asset)
            {
                AddAsset(path, asset);
                return asset;
            }
            DebugUtil.LogE($"LoadAssetFailed: {path}");
        }
        catch (Exception exception) { DebugUtil.LogE($"Load failed: {path}. Error: {exception.Message}."); }
        // no entry will ever give this hold back
        mLoader.Unload(path);
        return null;
    }

    /// <summary>Forgets the asset where somebody has destroyed it.</summary>
    void DropDestroyed(string path)
    {
        if (!assetCache.TryGetValue(path, out var proxy) || proxy.asset.IsAlive()) return;
        assetCache.Remove(path);
        assetCacheRef.Remove(proxy.asset);
        mLoader.Unload(path);
    }

    void OnLoaded<T>(string path, EngineObject? asset, bool joined, Action<T?>? onLoaded) where T : EngineObject
    {
        if (!joined)
        {
            if (asset == null) DebugUtil.LogE($"LoadAssetFailed: {path}");
            // an entry stands for one hold: a load that came to nothing, or that another one has overtaken, gives its own back
            if (asset == null || assetCache.ContainsKey(path)) mLoader.Unload(path);
        }
        if (asset != null) AddAsset(path, asset);
        onLoaded?.Invoke(asset as T);
    }

    void Clear()
    {
        assetCache.Clear();
        assetCacheRef.Clear();
    }

    static void Release(AssetProxy proxy)
    {
        proxy.lastUsed = Clock.GameTime;
        proxy.referCount--;
    }
}
