using System.Text.Json;

namespace Trelm.Engine;

/// <summary>
/// An open file that contains assets. Each asset is loaded when somebody asks for it, and is freed when nobody refers to it any more.
/// </summary>
public sealed class Bundle : EngineObject
{
    static readonly List<Bundle> open = [];

    readonly IFileSource source;
    readonly Dictionary<string, Item> items = new(StringComparer.OrdinalIgnoreCase);
    readonly string[] assetNames;

    static Bundle() => Scenes.Sources.Add(FindScene);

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
        open.Add(this);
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
        catch (Exception exception) { return Failed(file, exception); }
    }

    public static AsyncOperation<Bundle?> OpenAsync(string file) =>
        new BackgroundOperation<ZipSource, Bundle?>(() => new(file), static source => new(source), exception => Failed(file, exception));

    /// <summary>
    /// Loads an asset by its path from the open bundles. The one that was opened last is searched first, the files that come with the
    /// program last.
    /// </summary>
    public static T? Find<T>(string path) where T : class
    {
        var hash = path.IndexOf('#');
        return Holder(hash < 0 ? path : path[..hash]) is { } holder ? holder.Load<T>(path) : null;
    }

    /// <summary>Loads an asset from the open bundle that contains it, without blocking. Null if none does.</summary>
    public static AssetRequest? LoadFoundAsync(string path) => Holder(path)?.LoadAsync(path);

    /// <summary>Frees the memory of all assets that nobody refers to any more. This runs in the background.</summary>
    public static void CollectUnused() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);

    /// <summary>
    /// Returns the asset with this path, or another asset of this type from the same file. Null if there is none, or if the file is
    /// damaged.
    /// </summary>
    public T? Load<T>(string path) where T : class
    {
        string? part = null;
        if (path.IndexOf('#') is >= 0 and var hash) (path, part) = (path[..hash], path[(hash + 1)..]);
        return items.TryGetValue(path, out var item) ? Pick<T>(Load(item), part) : null;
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

    /// <summary>
    /// Loads an asset without blocking. As long as it is being loaded, every call for this asset returns the same request.
    /// </summary>
    public AssetRequest LoadAsync(string path)
    {
        if (!items.TryGetValue(path, out var item)) return AssetRequest.Done([]);
        if (item.Pending is { } pending) return pending;
        if (item.Alive is { } alive) return AssetRequest.Done(alive);
        item.Pending = new(this, item);
        LoadQueue.Add(item.Pending);
        return item.Pending;
    }

    /// <summary>Loads all assets of this type without blocking.</summary>
    public AsyncOperation<List<T>> LoadAllAsync<T>() where T : class => new AllAssetsRequest<T>(this);

    /// <summary>Closes the file and destroys everything that was loaded from it.</summary>
    public void Unload() => DestroyNow(this);

    protected override void OnRelease()
    {
        open.Remove(this);
        source.Dispose();
        foreach (var item in items.Values) item.Destroy();
    }

    internal static Bundle? Holder(string path)
    {
        for (var i = open.Count - 1; i >= 0; i--)
            if (open[i].items.ContainsKey(path)) return open[i];
        return null;
    }

    /// <summary>
    /// Reads and decodes the file of an asset, on any thread. The returned function makes the asset and has to run on the main thread.
    /// </summary>
    internal (AssetFile File, Func<EngineObject?> Make) Decode(Item item)
    {
        var file = new AssetFile(item.Entry, source.Read(item.Entry.Path));
        return (file, Importers.OfKind(item.Entry.Kind).Read(file));
    }

    internal EngineObject[] Make(Item item, AssetFile file, Func<EngineObject?> make)
    {
        if (item.Loading) throw new InvalidDataException("it needs itself, directly or through others");
        item.Loading = true;
        try
        {
            var main = make();
            if (main == null) return [];
            if (main.Name == "") main.Name = file.Name;
            return item.Keep([main, .. file.Parts]);
        }
        finally { item.Loading = false; }
    }

    internal void Report(Item item, Exception exception)
    {
        Log.Error($"'{item.Entry.Path}' in the bundle '{Name}' cannot be loaded: {Describe(exception)}");
        Unreadable?.Invoke(source.Place);
    }

    EngineObject[] Load(Item item)
    {
        if (item.Alive is { } alive) return alive;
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

    internal static T? Pick<T>(EngineObject[] assets, string? part = null) where T : class
    {
        foreach (var asset in assets)
        {
            if (part is not null && !part.Equals(asset.Name, StringComparison.OrdinalIgnoreCase)) continue;
            if (asset is T match) return match;
            // Somebody who asks for a component gets that of the template.
            if (asset is GameObject template && typeof(T).IsAssignableTo(typeof(Component)) && template.Get<T>() is { } component) return component;
        }
        return null;
    }

    static SceneAsset? FindScene(string name)
    {
        for (var i = open.Count - 1; i >= 0; i--)
            foreach (var item in open[i].items.Values)
                if (item.Entry.Kind == SceneImporter.KindName && Path.GetFileNameWithoutExtension(item.Entry.Path.AsSpan()).Equals(name, StringComparison.OrdinalIgnoreCase))
                    return Pick<SceneAsset>(open[i].Load(item));
        return null;
    }

    static Bundle? Failed(string file, Exception exception)
    {
        Log.Error($"The bundle '{file}' cannot be opened: {Describe(exception)}");
        Unreadable?.Invoke(file);
        return null;
    }

    /// <summary>Returns what is wrong with a file, with the line if it is known.</summary>
    internal static string Describe(Exception exception) => exception switch
    {
        JsonException { LineNumber: { } line } json => $"line {line + 1}: {json.Message.Split(" LineNumber")[0]}",
        InvalidDataException or IOException or UnauthorizedAccessException => exception.Message,
        _ => $"{exception.GetType().Name}: {exception.Message}",
    };

    /// <summary>An asset in the index of the bundle, and the objects that were loaded from it.</summary>
    internal sealed class Item(AssetEntry entry)
    {
        // Weak references, so that the garbage collector frees assets that nobody else refers to.
        WeakReference<EngineObject>[]? loaded;

        public AssetEntry Entry => entry;
        public AssetRequest? Pending;
        public bool Loading;

        public EngineObject[]? Alive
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

        public EngineObject[] Keep(EngineObject[] assets)
        {
            loaded = Array.ConvertAll(assets, static asset => new WeakReference<EngineObject>(asset));
            return assets;
        }

        public void Destroy()
        {
            foreach (var weak in loaded ?? [])
                if (weak.TryGetTarget(out var asset)) DestroyNow(asset);
            loaded = null;
        }
    }
}
