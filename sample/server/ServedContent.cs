using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Sample.Server;

/// <summary>
/// Writes the files that a <see cref="ContentServer"/> serves: the patch archives and their list, the remote configuration, and the files
/// that it names.
/// </summary>
/// <remarks>
/// The path of each file in the folder is its path on the server: "AndroidBackdoor.json" is the configuration,
/// "Android/PatchInfo.json" the patch list, "Android/1.0.0/3.zip" the archive that updates version 1.0.0 to revision 3,
/// "AndroidLuaHotFix/Backdoor/LuaHotfix.lua" the script hot fix, and "main.obb" the expansion file. Other files in the folder are served
/// as they are.
/// </remarks>
public sealed class ServedContent(string folder, string channel = "Backdoor")
{
    const string PatchListPath = GameConst.OsDir + "/" + VersionConst.PatchInfoFileName, ExpansionFile = "main.obb";

    readonly VersionUpdateInfo list = new();
    readonly string hotfixPath = $"{GameConst.OsDir}LuaHotFix/{channel}/{VersionConst.LuaHotfixName}";

    /// <summary>The remote configuration. "{server}" in its texts stands for the address of the server.</summary>
    public BackdoorInfo Configuration { get; set; } = new()
    {
        HotFixUrl = "{server}",
        PatchInfoUrl = "{server}/" + PatchListPath,
        AndroidObbUrl = "{server}/" + ExpansionFile,
        AndroidObbMd5 = ZipHelper.GetMD5HashFromFile([]),
    };

    /// <summary>Packs a folder as the patch that leads to this version from the revision before it.</summary>
    public PatchInfo AddPatch(AppVersion version, string source)
    {
        var item = ItemOf(version);
        var patch = Pack(source, version, $"{version.Revision}.zip");
        item.Patches.Add(patch);
        if (version > item.Version) item.Version = version;
        return patch;
    }

    /// <summary>Packs a folder as the patch that updates one version to another.</summary>
    public PatchInfo AddBridge(AppVersion from, AppVersion to, string source)
    {
        var patch = Pack(source, to, $"from-{from}.zip");
        ItemOf(from).CrossPatchInfo = new CrossPatch { Version = to, Patch = patch };
        // This adds an entry for the new version to the patch list, if there is none yet.
        ItemOf(to);
        return patch;
    }

    public void SetLuaHotfix(string chunk) => Write(hotfixPath, Encoding.UTF8.GetBytes(chunk));

    public void SetExpansionFile(byte[] content)
    {
        Write(ExpansionFile, content);
        Configuration.AndroidObbMd5 = ZipHelper.GetMD5HashFromFile(content);
    }

    /// <summary>
    /// Writes the patch list and the configuration. Call this last, because the configuration contains the digest of the script hot fix.
    /// </summary>
    public void Save()
    {
        var hotfix = Path.Combine(folder, hotfixPath);
        if (File.Exists(hotfix)) Configuration.LuaHotfixSha256 = Convert.ToHexStringLower(SHA256.HashData(File.ReadAllBytes(hotfix)));
        Write($"{GameConst.OsDir}{channel}.json", Encoding.UTF8.GetBytes(Json.Write(Configuration, indent: true)));
        Write(PatchListPath, Encoding.UTF8.GetBytes(Json.Write(list, indent: true)));
    }

    /// <summary>Returns the entry of the patch list for a version. Adds the entry if it is missing.</summary>
    VersionUpdateItem ItemOf(AppVersion version)
    {
        if (list.VersionUpdateItems.Find(each => each.Version.IsSameVersionSame(version)) is { } known) return known;
        var item = new VersionUpdateItem { Version = version, CrossPatchInfo = new() { Version = version } };
        list.VersionUpdateItems.Add(item);
        return item;
    }

    /// <summary>Packs a folder into an archive of the served folder, and returns the archive's entry for the patch list.</summary>
    PatchInfo Pack(string source, AppVersion version, string name)
    {
        using var packed = new MemoryStream();
        using (var zip = new ZipArchive(packed, ZipArchiveMode.Create, leaveOpen: true))
        {
            // Sort the files and give them a fixed time, so that the same files always make the same archive.
            foreach (var file in Directory.GetFiles(source, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
            {
                var entry = zip.CreateEntry(Path.GetRelativePath(source, file).Replace('\\', '/'));
                entry.LastWriteTime = new DateTimeOffset(2000, 1, 1, 0, 0, 0, TimeSpan.Zero);
                using var data = entry.Open();
                data.Write(File.ReadAllBytes(file));
            }
        }
        var archive = packed.ToArray();
        Write($"{GameConst.OsDir}/{version.GetVersionString()}/{name}", archive);
        return new PatchInfo
        {
            PatchName = name,
            Md5 = ZipHelper.GetMD5HashFromFile(archive),
            FileSize = (ulong)archive.Length,
            RevisionNum = version.Revision,
        };
    }

    void Write(string path, byte[] content)
    {
        path = Path.Combine(folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, content);
    }
}
