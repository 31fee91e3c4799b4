namespace Trelm.Sample.Build;

/// <summary>Sources that people write, and the files of the engine's kinds that they become.</summary>
static class Handmade
{
    static readonly Dictionary<string, (string Result, Func<byte[], byte[]> Convert)> kinds = new(StringComparer.OrdinalIgnoreCase)
    {
        [".svg"] = (".png", Drawing.ToPng),
        [".model"] = (".glb", ModelText.ToGlb),
        [".tone"] = (".wav", SoundText.ToWave),
    };

    /// <summary>The path under which others find what this file becomes.</summary>
    public static string PathOf(string path) =>
        kinds.TryGetValue(Path.GetExtension(path), out var kind) ? Path.ChangeExtension(path, kind.Result) : path;

    public static bool IsConverted(string file) => kinds.ContainsKey(Path.GetExtension(file));

    public static byte[] Read(string file)
    {
        var bytes = File.ReadAllBytes(file);
        return kinds.TryGetValue(Path.GetExtension(file), out var kind) ? kind.Convert(bytes) : bytes;
    }
}
