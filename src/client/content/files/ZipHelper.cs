using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;

namespace Trelm.Content;

/// <summary>
/// Packs and unpacks zip archives, calculates the MD5 hash of patches, and encrypts texts. Errors are thrown as exceptions.
/// </summary>
public static class ZipHelper
{
    /// <summary>Number of bytes that are copied at once while a file is packed.</summary>
    const int CopyBlockSize = 1 << 16;

    /// <summary>
    /// DES key (eight bytes) and initialization vector (at least eight bytes), both as Base64. Encryption throws an exception until they
    /// are set.
    /// </summary>
    public static (string Key, string Vector) Cipher { get; set; } = ("", "");

    public static void UnZip(string archive, string folder, bool overWrite, bool flush = false)
    {
        using var file = File.OpenRead(archive);
        UnZip(file, folder, overWrite, flush);
    }

    public static void UnZip(byte[] archive, string folder, bool overWrite) =>
        UnZip(new MemoryStream(archive, writable: false), folder, overWrite);

    /// <summary>
    /// Unpacks all entries in order. An entry whose path leads out of the folder causes an exception, and the files written before it stay.
    /// </summary>
    /// <param name="overWrite">Replaces files that exist already. Otherwise they stay as they are.</param>
    /// <param name="flush">Waits until each file is on the disk, so that all files are complete even after a power failure.</param>
    public static void UnZip(Stream archive, string folder, bool overWrite, bool flush = false)
    {
        if (folder == "") folder = ".";
        if (!folder.EndsWith('/')) folder += "/";
        using var zip = new ZipArchive(archive, ZipArchiveMode.Read);
        var createdFolders = new HashSet<string>();
        foreach (var entry in zip.Entries)
        {
            var entryPath = entry.FullName.Replace('\\', '/');
            if (LeadsOutside(entryPath))
                throw new InvalidDataException($"The archive entry \"{entryPath}\" leads out of the target folder.");
            var subfolder = entryPath[..(entryPath.LastIndexOf('/') + 1)];
            var isNewFolder = createdFolders.Add(subfolder);
            if (isNewFolder) Directory.CreateDirectory(folder + subfolder);
            var isFolderEntry = subfolder.Length == entryPath.Length;
            if (isFolderEntry) continue;
            var targetPath = folder + entryPath;
            if (overWrite || !File.Exists(targetPath)) AtomicFile.Replace(targetPath, file => Copy(entry, file), flush);
        }
    }

    /// <summary>Packs one file into a new archive. The name of its entry is the part of the path after the last backslash.</summary>
    public static void ZipFile(string source, string archive, int compressionLevel, int blockSize) =>
        ZipOne(source, source[(source.LastIndexOf('\\') + 1)..], archive, compressionLevel, blockSize);

    /// <summary>Packs one file into a new archive. The name of its entry is the name of the file.</summary>
    public static void ZipFile(string source, string archive) =>
        ZipOne(source, source[(source.LastIndexOf(Path.DirectorySeparatorChar) + 1)..], archive, compressionLevel: 5, CopyBlockSize);

    /// <summary>Packs all files in the folder and its subfolders. The folders themselves get no entries.</summary>
    public static void ZipFileDirectory(string folder, string archive)
    {
        // List the files before the archive is created: it may lie in this folder and must not contain itself.
        var files = Directory.GetFiles(folder, "*", SearchOption.AllDirectories);
        using var zip = Create(archive);
        foreach (var file in files) Add(zip, file, Path.GetRelativePath(folder, file), CompressionLevel.Optimal, CopyBlockSize);
    }

    /// <summary>Returns the MD5 hash of the bytes as 32 lower-case hexadecimal digits.</summary>
    public static string GetMD5HashFromFile(byte[] bytes)
    {
        try { return Convert.ToHexStringLower(MD5.HashData(bytes)); }
        catch (Exception exception)
        {
            throw new InvalidOperationException("GetMD5HashFromFile() fail,error:" + exception.Message, exception);
        }
    }

    /// <summary>Encrypts a text with DES, and returns the result as Base64.</summary>
    public static string EncryptString(string text)
    {
        using var cipher = MakeCipher(out var vector);
        return Convert.ToBase64String(cipher.EncryptCbc(Encoding.UTF8.GetBytes(text), vector));
    }

    /// <summary>Restores a text that was encrypted by <see cref="EncryptString"/>.</summary>
    public static string DecryptString(string text)
    {
        using var cipher = MakeCipher(out var vector);
        return Encoding.UTF8.GetString(cipher.DecryptCbc(Convert.FromBase64String(text), vector));
    }

    /// <summary>Creates the DES object with the key. Its initialization vector has to be passed to each encryption.</summary>
    static DES MakeCipher(out byte[] vector)
    {
        if (Cipher.Key == "") throw new InvalidOperationException("Set ZipHelper.Cipher before encrypting texts.");
        var cipher = DES.Create();
        cipher.Key = Convert.FromBase64String(Cipher.Key);
        // DES works on blocks of eight bytes, so it accepts only a vector of this length.
        vector = Convert.FromBase64String(Cipher.Vector)[..8];
        return cipher;
    }

    /// <summary>Returns true when the path of an archive entry can lead out of the folder into which the archive is unpacked.</summary>
    static bool LeadsOutside(string entryPath)
    {
        var hasDriveLetter = entryPath is [_, ':', ..];
        if (entryPath.StartsWith('/') || hasDriveLetter) return true;
        return entryPath.Split('/').Contains("..");
    }

    /// <summary>Unpacks an archive entry into a file. Throws an exception if the entry is shorter than the archive says.</summary>
    static void Copy(ZipArchiveEntry entry, FileStream file)
    {
        using var data = entry.Open();
        data.CopyTo(file);
        if (file.Position != entry.Length) throw new InvalidDataException($"The archive entry \"{entry.FullName}\" is incomplete.");
    }

    /// <summary>Packs one file into a new archive. The compression level goes from 0 (no compression) to 9 (smallest archive).</summary>
    static void ZipOne(string source, string entryName, string archive, int compressionLevel, int blockSize)
    {
        // The text means: "The file to compress does not exist."
        if (!File.Exists(source)) throw new FileNotFoundException($"指定要压缩的文件: {source} 不存在!");
        var level = compressionLevel switch
        {
            <= 0 => CompressionLevel.NoCompression,
            < 5 => CompressionLevel.Fastest,
            < 9 => CompressionLevel.Optimal,
            _ => CompressionLevel.SmallestSize,
        };
        using var zip = Create(archive);
        Add(zip, source, entryName, level, blockSize);
    }

    static ZipArchive Create(string archive) => new(File.Create(archive), ZipArchiveMode.Create);

    static void Add(ZipArchive zip, string source, string entryName, CompressionLevel level, int blockSize)
    {
        var entry = zip.CreateEntry(entryName, level);
        using var input = File.OpenRead(source);
        using var output = entry.Open();
        input.CopyTo(output, blockSize);
    }
}
