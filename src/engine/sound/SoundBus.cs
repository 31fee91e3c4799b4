namespace Trelm.Engine;

/// <summary>
/// A group of sounds with a common volume. Buses contain one another like folders, according to their paths: "bus:/SFX/Units" is in
/// "bus:/SFX". The master bus "bus:/" contains all others.
/// </summary>
public sealed class SoundBus
{
    public const string MasterPath = "bus:/";

    static readonly Dictionary<string, SoundBus> all = new(StringComparer.OrdinalIgnoreCase);

    readonly SoundBus? parent;

    static SoundBus() => App.RunEnded += all.Clear;

    SoundBus(string path)
    {
        Path = path;
        if (path.Length == MasterPath.Length) return;
        var parentLength = Math.Max(MasterPath.Length, path.LastIndexOf('/'));
        parent = Get(path[..parentLength]);
    }

    public string Path { get; }
    public float Volume { get; set; } = 1f;
    public bool Muted { get; set; }

    /// <summary>The volume of this bus multiplied by those of all buses that contain it. It is 0 when one of them is muted.</summary>
    public float Level => (Muted ? 0f : Volume) * (parent?.Level ?? 1f);

    /// <summary>Returns the bus with this path. It is created when it is used for the first time.</summary>
    public static SoundBus Get(string path)
    {
        if (!path.StartsWith(MasterPath, StringComparison.OrdinalIgnoreCase))
            throw new ArgumentException($"'{path}' is not the path of a bus, which has to start with {MasterPath}");
        return all.TryGetValue(path, out var bus) ? bus : all[path] = new(path);
    }
}
