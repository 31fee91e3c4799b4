using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Sample.Server;

/// <summary>Prepares the folder of a <see cref="ContentServer"/>: patch archives with their list and digests, the remote configuration and what it names.</summary>
/// <remarks>
/// The paths below the folder are those of the addresses: "AndroidBackdoor.json" the configuration, "Android/PatchInfo.json" the patch list,
/// "Android/1.0.0/3.zip" the archive that brings version 1.0.0 to revision 3, "AndroidLuaHotFix/Backdoor/LuaHotfix.lua" the script hot fix,
/// "main.obb" the expansion file. Whatever else is put there is served as it is.
/// </remarks>
public sealed class ServedContent(string folder, string channel = "Backdoor")
{
    const string PatchListPath = GameConst.OsDir + "/" + VersionConst.PatchInfoFileName, ExpansionFile = "main.obb";

    readonly VersionUpdateInfo list = new();
    readonly string hotfixPath = $"{GameConst.OsDir}LuaHotFix/{channel}/{VersionConst.LuaHotfixName}";

    /// <summary>"{server}" in it becomes the server's address.</summary>
    public BackdoorInfo Configuration { get; set; } = new()
    {
        HotFixUrl = "{server}",
        PatchInfoUrl = "{server}/" + PatchListPath,
        AndroidObbUrl = "{server}/" + ExpansionFile,
        AndroidObbMd5 = ZipHelper.GetMD5HashFromFile([]),
    };

    /// <summary>Packs a folder as the patch that brings its version to this revision.</summary>
    public PatchInfo AddPatch(AppVersion version, string source)
    {
        var item = ItemOf(version);
        var patch = Pack(source, version, $"{version.Revision}.zip");
        item.Patches.Add(patch);
        if (version > item.Version) item.Version = version;
        return patch;
    }

    /// <summary>Packs a folder as the way from one version to another.</summary>
    public PatchInfo AddBridge(AppVersion from, AppVersion to, string source)
    {
        var patch = Pack(source, to, $"from-{from}.zip");
        ItemOf(from).CrossPatchInfo = new CrossPatch { Version = to, Patch = patch };
        ItemOf(to);
        return patch;
    }

    public void SetLuaHotfix(string chunk) => Write(hotfixPath, Encoding.UTF8.GetBytes(chunk));

    public void SetExpansionFile(byte[] content)
    {
        Write(ExpansionFile, content);
        Configuration.AndroidObbMd5 = ZipHelper.GetMD5HashFromFile(content);
    }

    /// <summary>Writes the patch list and the configuration, which vouches for the script hot fix that lies there; call it last.</summary>
    public void Save()
    {
        var hotfix = Path.Combine(folder, hotfixPath);
        if (File.Exists(hotfix)) Configuration.LuaHotfixSha256 = Convert.ToHexStringLower(SHA256.HashData(File.ReadAllBytes(hotfix)));
        Write($"{GameConst.OsDir}{channel}.json", Encoding.UTF8.GetBytes(Json.Write(Configuration, indent: true)));
        Write(PatchListPath, Encoding.UTF8.GetBytes(Json.Write(list, indent: true)));
    }

    VersionUpdateItem ItemOf(AppVersion version)
    {
        if (list.VersionUpdateItems.Find(each => each.Version.IsSameVersionSame(version)) is { } known) return known;
        var item = new VersionUpdateItem { Version = version, CrossPatchInfo = new() { Version = version } };
        list.VersionUpdateItems.Add(item);
        return item;
    }

    PatchInfo Pack(string source, AppVersion version, string name)
    {
        using var packed = new MemoryStream();
        using (var zip = new ZipArchive(packed, ZipArchiveMode.Create, leaveOpen: true))
        {
            // the same files make the same archive, whenever and wherever it is made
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
        return new PatchInfo { PatchName = name, Md5 = ZipHelper.GetMD5HashFromFile(archive), FileSize = (ulong)archive.Length, RevisionNum = version.Revision };
    }

    void Write(string path, byte[] content)
    {
        path = Path.Combine(folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, content);
    }
}
