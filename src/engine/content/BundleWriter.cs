using System.IO.Compression;

namespace Trelm.Engine;

/// <summary>Makes a bundle. The file appears whole or not at all, and the same assets give the same bytes.</summary>
public sealed class BundleWriter(string name, bool scenes = false)
{
    // already small: packing them again costs time and gains nothing
    static readonly HashSet<string> packed = [".png", ".jpg", ".jpeg", ".ogg", ".webp", ".zip"];
    static readonly DateTimeOffset noTime = new(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);

    readonly List<(AssetEntry Entry, byte[] Bytes)> assets = [];

    public void Add(AssetEntry entry, byte[] bytes) => assets.Add((entry, bytes));

    /// <summary>Adds a file under its path, as the kind that its ending tells.</summary>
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
        var entry = archive.CreateEntry(path, packed.Contains(Path.GetExtension(path)) ? CompressionLevel.NoCompression : CompressionLevel.Optimal);
        entry.LastWriteTime = noTime;
        using var stream = entry.Open();
        stream.Write(bytes);
    }
}
