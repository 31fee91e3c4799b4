namespace Trelm.Engine;

/// <summary>Lets a <see cref="Bundle"/> read the files of a folder instead of a bundle file.</summary>
sealed class FolderSource : IFileSource
{
    /// <summary>The full path of each file on the disk, by its path in the bundle.</summary>
    readonly Dictionary<string, string> files = [];

    /// <summary>Makes an index of all files in the folder and below it. A missing folder counts as empty.</summary>
    public FolderSource(string folder)
    {
        var entries = new List<AssetEntry>();
        if (Directory.Exists(folder))
        {
            foreach (var file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
            {
                var path = Path.GetRelativePath(folder, file).Replace('\\', '/').ToLowerInvariant();
                var isNew = files.TryAdd(path, file);
                if (isNew) entries.Add(new(path, Importers.KindOf(path), Name: Path.GetFileNameWithoutExtension(file)));
            }
        }
        Place = folder;
        Index = new(folder, Scenes: false, entries);
    }

    public string Place { get; }

    public BundleIndex Index { get; }

    public byte[] Read(string path) => File.ReadAllBytes(files[path]);

    public void Dispose() { }
}
