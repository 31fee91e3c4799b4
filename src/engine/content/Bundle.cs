using System.Text.Json;

namespace Trelm.Engine;

/// <summary>
/// An open file that contains assets. An asset is loaded when it is requested for the first time, and its memory is freed when nothing
/// refers to it any more.
/// </summary>
public sealed class Bundle : EngineObject
{
    /// <summary>All open bundles. The one that was opened last is at the end.</summary>
    static readonly List<Bundle> openBundles = [];

    readonly IFileSource source;
    readonly Dictionary<string, Item> items = new(StringComparer.OrdinalIgnoreCase);
    readonly string[] assetNames;

    static Bundle() => Scenes.Sources.Add(FindScene);

    /// <summary>Makes a bundle from its files, and adds it to the open bundles.</summary>
    internal Bundle(IFileSource source)
    {
        this.source = source;
        Name = source.Index.Name;
        assetNames = new string[source.Index.Assets.Count];
        for (var i = 0; i < assetNames.Length; i++)
        {
            var entry = source.Index.Assets[i];
            assetNames[i] = entry.Path;
            items.TryAdd(entry.Path, new(entry));
        }
        openBundles.Add(this);
    }

    /// <summary>Raised with the path of a bundle that cannot be opened, or that contains an asset that cannot be loaded.</summary>
    public static event Action<string>? Unreadable;

    /// <summary>True if the bundle contains scenes, which are loaded by their name with <see cref="Scenes"/>.</summary>
    public bool HoldsScenes => source.Index.Scenes;

    /// <summary>The paths of all assets. <see cref="LoadAll"/> returns them in the same order.</summary>
    public IReadOnlyList<string> AssetNames => assetNames;

    /// <summary>Opens a bundle. Writes to the log and returns null if the file is missing or damaged.</summary>
    public static Bundle? Open(string file)
    {
        try { return new(new ZipSource(file)); }
        catch (Exception exception) { return ReportUnreadable(file, exception); }
    }

    /// <summary>Opens a bundle in the background. The result is null if the file is missing or damaged.</summary>
    public static AsyncOperation<Bundle?> OpenAsync(string file) => new BackgroundOperation<ZipSource, Bundle?>(
        () => new(file), static source => new(source), exception => ReportUnreadable(file, exception));

    /// <summary>
    /// Loads an asset by its path from any open bundle. The bundle that was opened last is searched first, and the files of <see
    /// cref="BuiltIn"/> last.
    /// </summary>
    public static T? Find<T>(string path) where T : class
    {
        var hash = path.IndexOf('#');
        var filePath = hash < 0 ? path : path[..hash];
        return FindBundleOf(filePath)?.Load<T>(path);
    }

    /// <summary>Loads an asset in the background from the open bundle that contains it. Returns null if no bundle does.</summary>
    public static AssetRequest? LoadFoundAsync(string path) => FindBundleOf(path)?.LoadAsync(path);

    /// <summary>
    /// Starts a garbage collection in the background, which frees the memory of all assets that nothing refers to any more.
    /// </summary>
    public static void CollectUnused() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);

    /// <summary>
    /// Returns the asset with this path, or another asset of this type from the same file. The path "path#name" chooses one of them by its
    /// name. Null if there is none, or if the file is damaged.
    /// </summary>
    public T? Load<T>(string path) where T : class
    {
        var filePath = path;
        string? partName = null;
        var hash = path.IndexOf('#');
        if (hash >= 0)
        {
            filePath = path[..hash];
            partName = path[(hash + 1)..];
        }
        return items.TryGetValue(filePath, out var item) ? Pick<T>(Load(item), partName) : null;
    }

    /// <summary>Returns all assets of this type, in the order of <see cref="AssetNames"/>.</summary>
    public List<T> LoadAll<T>() where T : class
    {
        var found = new List<T>(items.Count);
        foreach (var name in assetNames)
            foreach (var asset in Load(items[name]))
                if (asset is T match) found.Add(match);
        return found;
    }

    /// <summary>Loads an asset in the background. While it is being loaded, every call for this asset returns the same request.</summary>
    public AssetRequest LoadAsync(string path)
    {
        if (!items.TryGetValue(path, out var item)) return AssetRequest.Done([]);
        if (item.Pending is { } pending) return pending;
        if (item.LoadedObjects is { } loaded) return AssetRequest.Done(loaded);
        item.Pending = new(this, item);
        LoadQueue.Add(item.Pending);
        return item.Pending;
    }

    /// <summary>Loads all assets of this type in the background.</summary>
    public AsyncOperation<List<T>> LoadAllAsync<T>() where T : class => new AllAssetsRequest<T>(this);

    /// <summary>Closes the file and destroys everything that was loaded from it.</summary>
    public void Unload() => DestroyNow(this);

    protected override void OnRelease()
    {
        openBundles.Remove(this);
        source.Dispose();
        foreach (var item in items.Values) item.Destroy();
    }

    /// <summary>Returns the open bundle that contains an asset, or null. The bundle that was opened last is searched first.</summary>
    internal static Bundle? FindBundleOf(string path)
    {
        for (var i = openBundles.Count - 1; i >= 0; i--)
            if (openBundles[i].items.ContainsKey(path)) return openBundles[i];
        return null;
    }

    /// <summary>
    /// Reads and decodes the file of an asset. Can be called on any thread. The returned function makes the asset, and must be called on
    /// the main thread.
    /// </summary>
    internal (AssetFile File, Func<EngineObject?> Make) Decode(Item item)
    {
        var file = new AssetFile(item.Entry, source.Read(item.Entry.Path));
        return (file, Importers.OfKind(item.Entry.Kind).Read(file));
    }

    /// <summary>Makes an asset from its decoded file, and returns it together with the other assets from this file.</summary>
    internal EngineObject[] Make(Item item, AssetFile file, Func<EngineObject?> make)
    {
        // Making an asset also loads the assets to which it refers. If these lead back to the asset, loading would never end.
        if (item.IsLoading) throw new InvalidDataException("it refers to itself, directly or through other files");
        item.IsLoading = true;
        try
        {
            var main = make();
            if (main == null) return [];
            if (main.Name == "") main.Name = file.Name;
            return item.Remember([main, .. file.Parts]);
        }
        finally { item.IsLoading = false; }
    }

    /// <summary>Logs that an asset cannot be loaded, and reports its bundle as damaged.</summary>
    internal void Report(Item item, Exception exception)
    {
        Log.Error($"'{item.Entry.Path}' in the bundle '{Name}' cannot be loaded: {Describe(exception)}");
        Unreadable?.Invoke(source.Place);
    }

    /// <summary>Returns the objects of an asset, and loads them now if they are not in memory.</summary>
    EngineObject[] Load(Item item)
    {
        if (item.LoadedObjects is { } loaded) return loaded;
        if (item.Pending is { } pending) return pending.Result;
        try
        {
            var (file, make) = Decode(item);
            return Make(item, file, make);
        }
        catch (Exception exception)
        {
            Report(item, exception);
            return [];
        }
    }

    /// <summary>
    /// Returns the first of these assets that has the type and, if one is given, the name. For a component type, this is the component of a
    /// template.
    /// </summary>
    internal static T? Pick<T>(EngineObject[] assets, string? name = null) where T : class
    {
        foreach (var asset in assets)
        {
            var hasWrongName = name is not null && !name.Equals(asset.Name, StringComparison.OrdinalIgnoreCase);
            if (hasWrongName) continue;
            if (asset is T match) return match;
            if (asset is not GameObject template || !typeof(T).IsAssignableTo(typeof(Component))) continue;
            if (template.Get<T>() is { } component) return component;
        }
        return null;
    }

    /// <summary>Loads a scene by the name of its file without extension. The bundle that was opened last is searched first.</summary>
    static SceneAsset? FindScene(string name)
    {
        for (var i = openBundles.Count - 1; i >= 0; i--)
        {
            foreach (var item in openBundles[i].items.Values)
            {
                if (item.Entry.Kind != SceneImporter.KindName) continue;
                var sceneName = Path.GetFileNameWithoutExtension(item.Entry.Path.AsSpan());
                var isWanted = sceneName.Equals(name, StringComparison.OrdinalIgnoreCase);
                if (isWanted) return Pick<SceneAsset>(openBundles[i].Load(item));
            }
        }
        return null;
    }

    /// <summary>Logs that a bundle cannot be opened, and returns null.</summary>
    static Bundle? ReportUnreadable(string file, Exception exception)
    {
        Log.Error($"The bundle '{file}' cannot be opened: {Describe(exception)}");
        Unreadable?.Invoke(file);
        return null;
    }

    /// <summary>Returns the message for the log. For an error in JSON, it begins with the line.</summary>
    internal static string Describe(Exception exception) => exception switch
    {
        JsonException { LineNumber: { } line } json => $"line {line + 1}: {json.Message.Split(" LineNumber")[0]}",
        InvalidDataException or IOException or UnauthorizedAccessException => exception.Message,
        _ => $"{exception.GetType().Name}: {exception.Message}",
    };

    /// <summary>An asset in the index of the bundle, with the objects that were loaded from its file.</summary>
    internal sealed class Item(AssetEntry entry)
    {
        /// <summary>
        /// The objects that were loaded, or null before the first time. The references are weak, so that the garbage collector can free
        /// assets that nothing else refers to.
        /// </summary>
        WeakReference<EngineObject>[]? loaded;

        public AssetEntry Entry => entry;

        /// <summary>The request that is loading the asset in the background, if there is one.</summary>
        public AssetRequest? Pending;

        /// <summary>True while the asset is being made. A second attempt during this time means that the asset refers to itself.</summary>
        public bool IsLoading;

        /// <summary>The loaded objects, or null if at least one of them no longer exists, so that all have to be loaded again.</summary>
        public EngineObject[]? LoadedObjects
        {
            get
            {
                if (loaded is null) return null;
                var assets = new EngineObject[loaded.Length];
                for (var i = 0; i < assets.Length; i++)
                    if (!loaded[i].TryGetTarget(out assets[i]!) || assets[i].IsDestroyed) return null;
                return assets;
            }
        }

        /// <summary>Remembers the loaded objects and returns them.</summary>
        public EngineObject[] Remember(EngineObject[] assets)
        {
            loaded = Array.ConvertAll(assets, static asset => new WeakReference<EngineObject>(asset));
            return assets;
        }

        /// <summary>Destroys all loaded objects.</summary>
        public void Destroy()
        {
            foreach (var weak in loaded ?? [])
                if (weak.TryGetTarget(out var asset)) DestroyNow(asset);
            loaded = null;
        }
    }
}
