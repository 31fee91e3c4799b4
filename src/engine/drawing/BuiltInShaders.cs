namespace Trelm.Engine;

/// <summary>The shaders that are embedded in the engine's assembly. Each is read when it is first requested.</summary>
static class BuiltInShaders
{
    const string Folder = "shaders/", Extension = ".shader";

    static readonly Dictionary<string, Shader> found = [];
    static readonly HashSet<string> files = [.. typeof(BuiltInShaders).Assembly.GetManifestResourceNames()];

    public static Shader? Find(string name)
    {
        if (found.TryGetValue(name, out var known)) return known;
        var file = Folder + name.Replace('/', '-') + Extension;
        if (!files.Contains(file)) return null;
        using var stream = typeof(BuiltInShaders).Assembly.GetManifestResourceStream(file)!;
        var text = new byte[stream.Length];
        stream.ReadExactly(text);
        return found[name] = Shader.Read(text, file)!;
    }
}
