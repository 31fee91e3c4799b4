namespace Trelm.Sample.Build;

/// <summary>
/// Collects the sources for one revision of the content: those that are installed, and the changes of each patch on top of them.
/// </summary>
static class SourceTree
{
    public const string ScriptPrefix = "assets/temp/lua/";

    /// <param name="folders">Folders with the same layout: assets/, scenes/, fonts/ and scripts/. A file in a later folder replaces the
    /// same file of an earlier one.</param>
    public static List<SourceFile> Read(IEnumerable<string> folders)
    {
        var files = new SortedDictionary<string, SourceFile>(StringComparer.Ordinal);
        foreach (var folder in folders)
        {
            foreach (var file in FilesIn($"{folder}/assets"))
                Add("assets/" + Relative($"{folder}/assets", file), file);
            foreach (var file in FilesIn($"{folder}/scenes"))
                Add("assets/scenes/" + Relative($"{folder}/scenes", file), file);
            foreach (var file in FilesIn($"{folder}/fonts").Where(IsFont))
                Add("assets/fonts/" + Relative($"{folder}/fonts", file), file);
            foreach (var file in FilesIn($"{folder}/scripts"))
                Add(ScriptPrefix + Relative($"{folder}/scripts", file) + ".bytes", file);
        }
        return [.. Figures.Gather(Atlas.Gather(files.Values))];

        void Add(string path, string file)
        {
            try
            {
                foreach (var asset in Handmade.AssetsOf(SourceFile.From(path, file))) files[asset.Path] = asset;
            }
            catch (Exception exception) when (exception is not IOException) { throw SourceFile.Mistake(file, exception); }
        }
    }

    static bool IsFont(string file) => Path.GetExtension(file) is ".ttf" or ".otf";

    /// <summary>
    /// Returns the source files in a folder. Hidden files, the backups of editors (with a tilde at the end), and files with options are
    /// left out.
    /// </summary>
    public static IEnumerable<string> FilesIn(string folder) =>
        !Directory.Exists(folder) ? [] : Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Where(IsSource);

    static bool IsSource(string file)
    {
        var isHidden = Path.GetFileName(file)[0] == '.';
        var isBackup = file[^1] == '~';
        return !isHidden && !isBackup && !file.EndsWith(SourceFile.OptionsEnding, StringComparison.Ordinal);
    }

    static string Relative(string folder, string file) => Path.GetRelativePath(folder, file).Replace('\\', '/').ToLowerInvariant();
}
