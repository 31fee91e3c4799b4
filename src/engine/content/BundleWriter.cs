using System.IO.Compression;

namespace Trelm.Engine;

/// <summary>
/// Writes a bundle. The file is only replaced when the new one is complete, and the same assets always give the same bytes.
/// </summary>
public sealed class BundleWriter(string name, bool scenes = false)
{
    // Files of these types are compressed already. Compressing them again would cost time and save nothing.
    static readonly HashSet<string> compressedExtensions = [".png", ".jpg", ".jpeg", ".ogg", ".webp", ".zip"];

    /// <summary>The same time for all files, so that it does not change the bytes of a bundle.</summary>
    static readonly DateTimeOffset fixedTime = new(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);

    readonly List<(AssetEntry Entry, byte[] Bytes)> assets = [];

    public void Add(AssetEntry entry, byte[] bytes) => assets.Add((entry, bytes));

    /// <summary>Adds a file under its path. The extension tells its kind.</summary>
    public void Add(string path, byte[] bytes) => Add(new AssetEntry(path.ToLowerInvariant(), Importers.KindOf(path)), bytes);

    public void Write(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        WholeFile.Replace(file, stream =>
        {
            using var archive = new ZipArchive(stream, ZipArchiveMode.Create, leaveOpen: true);
            Put(archive, BundleIndex.FileName, new BundleIndex(name, scenes, [.. assets.Select(asset => asset.Entry)]).Write());
            foreach (var (entry, bytes) in assets) Put(archive, entry.Path, bytes);
        });
    }

    static void Put(ZipArchive archive, string path, byte[] bytes)
    {
        var isCompressed = compressedExtensions.Contains(Path.GetExtension(path));
        var entry = archive.CreateEntry(path, isCompressed ? CompressionLevel.NoCompression : CompressionLevel.Optimal);
        entry.LastWriteTime = fixedTime;
        using var stream = entry.Open();
        stream.Write(bytes);
    }
}
