namespace Trelm.Engine;

/// <summary>The shaders that are embedded in the engine's assembly. Each is read when it is first requested.</summary>
static class BuiltInShaders
{
    const string Folder = "shaders/", Extension = ".shader";

    static readonly Dictionary<string, Shader> loaded = [];
    static readonly HashSet<string> fileNames = [.. typeof(BuiltInShaders).Assembly.GetManifestResourceNames()];

    /// <summary>Returns a built-in shader by its name, or null when there is none.</summary>
    public static Shader? Find(string name)
    {
        if (loaded.TryGetValue(name, out var known)) return known;
        var fileName = Folder + name.Replace('/', '-') + Extension;
        if (!fileNames.Contains(fileName)) return null;
        using var stream = typeof(BuiltInShaders).Assembly.GetManifestResourceStream(fileName)!;
        var text = new byte[stream.Length];
        stream.ReadExactly(text);
        var shader = Shader.Read(text, fileName)!;
        loaded.Add(name, shader);
        return shader;
    }
}
