using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Scripts;

/// <summary>
/// Loads scripts from the script bundles. All scripts are read into memory before the first one runs, and are kept until the next start.
/// </summary>
public sealed class LuaLoader : LuaFileLoader
{
    /// <summary>The names of the bundles that are being read.</summary>
    readonly HashSet<string> loadRequest = [];

    /// <summary>The content of all scripts, by their asset path.</summary>
    readonly Dictionary<string, byte[]> luaByteBuffer = [];

    /// <summary>Asset path and name for error messages of each script that has been asked for, by the name that was used.</summary>
    readonly Dictionary<string, (string AssetPath, string ChunkName)> luaPathCache = [];

    /// <summary>Called when all requested bundles have been read.</summary>
    public Action? OnLoadCompleteEvent;

    /// <summary>Called for each bundle that is missing or damaged. The scripts cannot start without it.</summary>
    public Action? OnLoadFailedEvent;

    /// <summary>True if the scripts are in asset bundles, false if they are single files.</summary>
    public bool beZip { get; } = LoaderConfig.CurrentLoadMode == LoaderMode.AssetBundleLoader;

    /// <summary>
    /// Starts to read all scripts of a bundle into memory. When the last requested bundle has been read, <see cref="OnLoadCompleteEvent"/>
    /// is called.
    /// </summary>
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
                StoreScripts(bundle);
                // Keep the loaded assets in memory until here. Otherwise they could be freed while the scripts are stored, and would be
                // read again.
                GC.KeepAlive(loaded);
                bundle.Unload();
                OnLoadComplete(bundleName);
            };
        };
    }

    /// <summary>Called when a bundle has been read.</summary>
    public void OnLoadComplete(string bundleName)
    {
        loadRequest.Remove(bundleName);
        if (loadRequest.Count == 0) OnLoadCompleteEvent?.Invoke();
    }

    /// <summary>Returns the content of a script, or null if it does not exist.</summary>
    /// <param name="name">Name by which scripts request it, such as "Utils.Table".</param>
    /// <param name="chunkName">Name of the script in error messages.</param>
    public override byte[]? Read(string name, out string chunkName)
    {
        // The base class reads single files.
        if (!beZip) return base.Read(name, out chunkName);
        if (!luaPathCache.TryGetValue(name, out var cached))
        {
            // In Lua, an "@" marks the name of a file.
            cached = (AssetPathOf(name), "@" + name);
            luaPathCache[name] = cached;
        }
        chunkName = cached.ChunkName;
        // The script bundles are in memory. A script from any other bundle is loaded like a normal asset.
        return luaByteBuffer.GetValueOrDefault(cached.AssetPath)
            ?? ResourcesMgr.Instance.Load<TextAsset>(cached.AssetPath, autoRef: false)?.Bytes;
    }

    /// <summary>Returns the asset path of a script, which is stored as a file with the additional extension ".bytes".</summary>
    static string AssetPathOf(string name)
    {
        var hasExtension = name.EndsWith(".lua", StringComparison.Ordinal) || name.EndsWith(".proto", StringComparison.Ordinal);
        // Scripts name a module with dots between the folders, as in "Utils.Table".
        var path = hasExtension ? name : name.Replace('.', '/');
        var extension = hasExtension ? ".bytes" : ".lua.bytes";
        return $"{LuaConst.LuaPrefixPath}/{path.ToLowerInvariant()}{extension}";
    }

    /// <summary>
    /// Stores the bytes of all scripts of a bundle by their path. A bundle may contain other assets as well, which are skipped.
    /// </summary>
    void StoreScripts(Bundle bundle)
    {
        foreach (var path in bundle.AssetNames)
        {
            if (bundle.Load<TextAsset>(path) is not { } script) continue;
            // If two bundles contain a script with this path, the first one is used.
            var isNew = luaByteBuffer.TryAdd(path, script.Bytes);
            if (!isNew) Log.Error(path);
        }
    }

    /// <summary>Reports that a bundle is missing or damaged.</summary>
    void Fail(string path)
    {
        DebugUtil.LogE("AddBundle fail. bundleName:" + path);
        OnLoadFailedEvent?.Invoke();
    }
}
