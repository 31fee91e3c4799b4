using System.IO.Compression;
using System.IO.Hashing;

namespace Trelm.Engine;

/// <summary>The files of a bundle in one zip file, which stays readable when another is put in its place.</summary>
sealed class ZipSource : IFileSource
{
    readonly ZipArchive archive;

    public ZipSource(string file)
    {
        Place = file;
        // sharing lets an update write beside the file and rename it over this one
        archive = new(new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete), ZipArchiveMode.Read);
        try { Index = BundleIndex.Read(Read(BundleIndex.FileName)); }
        catch (Exception exception) when (exception is not OutOfMemoryException)
        {
            archive.Dispose();
            throw new InvalidDataException($"{BundleIndex.FileName}: {exception.Message}");
        }
    }

    public string Place { get; }
    public BundleIndex Index { get; }

    public byte[] Read(string path)
    {
        // an archive has one place in its stream
        lock (archive)
        {
            var entry = archive.GetEntry(path) ?? throw new InvalidDataException("the bundle lists the file but does not hold it");
            var bytes = new byte[entry.Length];
            using var stream = entry.Open();
            stream.ReadExactly(bytes);
            // the archive itself never looks at it
            if (Crc32.HashToUInt32(bytes) != entry.Crc32) throw new InvalidDataException("the file is damaged");
            return bytes;
        }
    }

    public void Dispose()
    {
        lock (archive) archive.Dispose();
    }
}
