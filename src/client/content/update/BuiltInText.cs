using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>The texts that lie in the package beside its bundles, readable before any of these.</summary>
static class BuiltInText
{
    /// <summary>Finds a text by its name without extension; null when the package has none.</summary>
    public static string? Read(string name)
    {
        var folder = GameConst.GameResourceRootDir;
        var file = Directory.Exists(folder) ? Directory.EnumerateFiles(folder, name + ".*").FirstOrDefault() : null;
        return file == null ? null : File.ReadAllText(file);
    }
}
