using System.IO.Compression;

namespace Trelm.Engine;

/// <summary>
/// Writes a bundle. An existing file is only replaced when the new one is complete. The same assets always give the same bytes.
/// </summary>
public sealed class BundleWriter(string name, bool scenes = false)
{
    /// <summary>File types that are compressed already. Compressing them again would take time and save no space.</summary>
    static readonly HashSet<string> compressedExtensions = [".png", ".jpg", ".jpeg", ".ogg", ".webp", ".zip"];

    /// <summary>The modification time of all files. It is always the same, so that it doesn't change the bytes of a bundle.</summary>
    static readonly DateTimeOffset fixedTime = new(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);

    readonly List<(AssetEntry Entry, byte[] Bytes)> assets = [];

    public void Add(AssetEntry entry, byte[] bytes) => assets.Add((entry, bytes));

    /// <summary>Adds a file. Its extension determines how it will be read.</summary>
    public void Add(string path, byte[] bytes) => Add(new AssetEntry(path.ToLowerInvariant(), Importers.KindOf(path)), bytes);

    /// <summary>Writes the bundle to this file.</summary>
    public void Write(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        AtomicFile.Replace(file, stream =>
        {
            using var archive = new ZipArchive(stream, ZipArchiveMode.Create, leaveOpen: true);
            Put(archive, BundleIndex.FileName, new BundleIndex(name, scenes, [.. assets.Select(asset => asset.Entry)]).Write());
            foreach (var (entry, bytes) in assets) Put(archive, entry.Path, bytes);
        });
    }

    /// <summary>Writes a file into the archive.</summary>
    static void Put(ZipArchive archive, string path, byte[] bytes)
    {
        var isCompressed = compressedExtensions.Contains(Path.GetExtension(path));
        var entry = archive.CreateEntry(path, isCompressed ? CompressionLevel.NoCompression : CompressionLevel.Optimal);
        entry.LastWriteTime = fixedTime;
        using var stream = entry.Open();
        stream.Write(bytes);
    }
}
