using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Scripts;

/// <summary>Reads scripts from the script bundles, whose bytes it keeps for one start of the scripts.</summary>
public sealed class LuaLoader : LuaFileLoader
{
    readonly HashSet<string> loadRequest = [];
    readonly Dictionary<string, byte[]> luaByteBuffer = [];
    readonly Dictionary<string, (string Key, string ChunkName)> luaPathCache = [];

    /// <summary>The last bundle that was asked for has arrived.</summary>
    public Action? OnLoadCompleteEvent;

    /// <summary>A bundle could not be had; the start cannot complete.</summary>
    public Action? OnLoadFailedEvent;

    /// <summary>From bundles, or else from loose files.</summary>
    public bool beZip { get; } = LoaderConfig.CurrentLoadMode == LoaderMode.AssetBundleLoader;

    public void AddBundleAsync(string bundleName)
    {
        if (!loadRequest.Add(bundleName)) return;
        var path = $"{LuaConst.LuaPrefixPath}/{bundleName}";
        var query = ResourcePathMgr.Instance.HotFixQuery;
        if (!query.IsExist(path))
        {
            Fail(path);
            return;
        }
        Bundle.OpenAsync(query.GetFullPath(path)).Completed += opened =>
        {
            if (((AsyncOperation<Bundle?>)opened).Result is not { } bundle)
            {
                Fail(path);
                return;
            }
            bundle.LoadAllAsync<TextAsset>().Completed += loaded =>
            {
                Take(bundle);
                // until now it holds what has been read
                GC.KeepAlive(loaded);
                bundle.Unload();
                OnLoadComplete(bundleName);
            };
        };
    }

    public void OnLoadComplete(string bundleName)
    {
        loadRequest.Remove(bundleName);
        if (loadRequest.Count == 0) OnLoadCompleteEvent?.Invoke();
    }

    public override byte[]? Read(string name, out string chunkName)
    {
        if (!beZip) return base.Read(name, out chunkName);
        if (!luaPathCache.TryGetValue(name, out var cached))
        {
            var isWhole = name.EndsWith(".lua", StringComparison.Ordinal) || name.EndsWith(".proto", StringComparison.Ordinal);
            // modules are asked for with dots between their folders
            var path = isWhole ? name : name.Replace('.', '/');
            cached = ($"{LuaConst.LuaPrefixPath}/{path.ToLowerInvariant()}{(isWhole ? ".bytes" : ".lua.bytes")}", "@" + name);
            luaPathCache[name] = cached;
        }
        chunkName = cached.ChunkName;
        return luaByteBuffer.GetValueOrDefault(cached.Key) ?? ResourcesMgr.Instance.Load<TextAsset>(cached.Key, false)?.Bytes;
    }

    /// <summary>Each by its own name: a bundle may hold other things beside scripts.</summary>
    void Take(Bundle bundle)
    {
        foreach (var name in bundle.AssetNames)
            if (bundle.Load<TextAsset>(name) is { } script && !luaByteBuffer.TryAdd(name, script.Bytes)) Log.Error(name);
    }

    void Fail(string path)
    {
        DebugUtil.LogE("AddBundle fail. bundleName:" + path);
        OnLoadFailedEvent?.Invoke();
    }
}
