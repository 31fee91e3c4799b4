namespace Trelm.Engine;

/// <summary>Finds scripts by name: here as loose files under search paths; a subclass may take them from elsewhere.</summary>
public class LuaFileLoader
{
    /// <summary>Tried in order; a "?" stands for the script's name.</summary>
    public List<string> SearchPaths { get; } = [];

    /// <summary>The script's bytes, or null; <paramref name="chunkName"/> stands in its error messages and begins with "@".</summary>
    public virtual byte[]? Read(string name, out string chunkName)
    {
        chunkName = "@" + name;
        var file = name.EndsWith(".lua", StringComparison.Ordinal) ? name : name + ".lua";
        foreach (var searchPath in SearchPaths)
        {
            var path = searchPath.Replace("?", file);
            if (File.Exists(path)) return File.ReadAllBytes(path);
        }
        return null;
    }
}
