namespace Trelm.Engine;

/// <summary>Loads scripts by name, from files in the search paths. A subclass can load them from another source.</summary>
public class LuaFileLoader
{
    /// <summary>Paths that are tried in order. Each contains a "?", which is replaced by the name of the script.</summary>
    public List<string> SearchPaths { get; } = [];

    /// <summary>
    /// Returns the content of a script, or null if there is none with this name. <paramref name="chunkName"/> is the name for error
    /// messages. It begins with "@", by which Lua recognises the name of a file.
    /// </summary>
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
