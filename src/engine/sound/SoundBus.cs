namespace Trelm.Engine;

/// <summary>A group of sounds with a volume of its own. Buses lie in one another as their paths do, all in the master "bus:/".</summary>
public sealed class SoundBus
{
    public const string MasterPath = "bus:/";

    static readonly Dictionary<string, SoundBus> all = new(StringComparer.OrdinalIgnoreCase);

    readonly SoundBus? parent;

    static SoundBus() => App.RunEnded += all.Clear;

    SoundBus(string path)
    {
        Path = path;
        if (path.Length > MasterPath.Length) parent = Get(path[..Math.Max(MasterPath.Length, path.LastIndexOf('/'))]);
    }

    public string Path { get; }
    public float Volume { get; set; } = 1f;
    public bool Muted { get; set; }

    /// <summary>What is left of a sound on this bus, with all buses around it.</summary>
    public float Level => (Muted ? 0f : Volume) * (parent?.Level ?? 1f);

    /// <summary>The bus of that path, made at first use.</summary>
    public static SoundBus Get(string path)
    {
        if (!path.StartsWith(MasterPath, StringComparison.OrdinalIgnoreCase)) throw new ArgumentException($"'{path}' is no bus: their paths begin with {MasterPath}");
        return all.TryGetValue(path, out var bus) ? bus : all[path] = new(path);
    }
}
