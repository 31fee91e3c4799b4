namespace Trelm.Sample.Build;

/// <summary>Collects all sources of a <see cref="Revision"/>: those of the installed content, and the changes of the patches.</summary>
static class SourceTree
{
    /// <summary>Folder of the scripts among the assets.</summary>
    public const string ScriptPrefix = "assets/temp/lua/";

    /// <summary>Returns all assets that are made from the files in some source folders.</summary>
    /// <param name="folders">
    /// Folders that contain assets/, scenes/, fonts/ and scripts/. A file in a later folder replaces the same file of an earlier one.
    /// </param>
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
        // Some assets are made from several sources. The pictures of an atlas are replaced by the atlas, and the animated models get
        // further assets with their animations.
        return [.. Figures.AddAnimations(Atlas.PackPictures(files.Values))];

        // Adds the assets that are made from a file. They replace assets with the same path from an earlier folder.
        void Add(string path, string file)
        {
            try
            {
                foreach (var asset in SourceFormats.Convert(SourceFile.From(path, file))) files[asset.Path] = asset;
            }
            catch (Exception exception) when (exception is not IOException) { throw SourceFile.ErrorIn(file, exception); }
        }
    }

    static bool IsFont(string file) => Path.GetExtension(file) is ".ttf" or ".otf";

    /// <summary>
    /// Returns the source files in a folder and below it. Hidden files, backups of editors and ".options" files don't count.
    /// </summary>
    public static IEnumerable<string> FilesIn(string folder) =>
        !Directory.Exists(folder) ? [] : Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Where(IsSource);

    /// <summary>
    /// Returns false for hidden files, for backups of editors, which end with a tilde, and for ".options" files, which only tell how to
    /// import the source file beside them.
    /// </summary>
    static bool IsSource(string file)
    {
        var isHidden = Path.GetFileName(file)[0] == '.';
        var isBackup = file[^1] == '~';
        return !isHidden && !isBackup && !file.EndsWith(SourceFile.OptionsEnding, StringComparison.Ordinal);
    }

    /// <summary>Returns the path of a file relative to a folder. It has forward slashes and small letters, like all asset paths.</summary>
    static string Relative(string folder, string file) => Path.GetRelativePath(folder, file).Replace('\\', '/').ToLowerInvariant();
}
