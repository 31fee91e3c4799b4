using System.IO.Compression;
using System.IO.Hashing;

namespace Trelm.Engine;

/// <summary>Reads the files of a bundle from a zip file. The bundle stays readable when an update replaces its file.</summary>
sealed class ZipSource : IFileSource
{
    readonly ZipArchive archive;

    /// <summary>Opens a zip file and reads its index. Throws if the file is missing or is not a bundle.</summary>
    public ZipSource(string file)
    {
        Place = file;
        // Open the file in shared mode, so that an update can replace it by renaming another file.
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

    /// <summary>Returns the content of a file. Throws if the file is missing or damaged.</summary>
    public byte[] Read(string path)
    {
        // All files in an archive are read through the same stream, so only one thread can read at a time.
        lock (archive)
        {
            var entry = archive.GetEntry(path) ?? throw new InvalidDataException("the bundle lists the file but does not contain it");
            var bytes = new byte[entry.Length];
            using var stream = entry.Open();
            stream.ReadExactly(bytes);
            // Compare the checksum, because ZipArchive doesn't do it.
            if (Crc32.HashToUInt32(bytes) != entry.Crc32) throw new InvalidDataException("the file is damaged");
            return bytes;
        }
    }

    public void Dispose()
    {
        lock (archive) archive.Dispose();
    }
}
