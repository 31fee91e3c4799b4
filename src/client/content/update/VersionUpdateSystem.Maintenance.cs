using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Tools for the developers who maintain the content. Updates do not use them.</summary>
public sealed partial class VersionUpdateSystem
{
    /// <summary>Deletes the patched bundles that are no longer listed in the asset records.</summary>
    public static void CleanupFiles()
    {
        var root = VersionConst.PatchResourceRoot;
        var records = $"{root}/{VersionConst.RawFileRecordName}";
        if (!File.Exists(records) || !Directory.Exists(root + "/assets")) return;
        // Each asset record has the form "asset|build number|bundle", with the name of the bundle in lower case.
        var listedBundles = File.ReadLines(records)
            .Select(line => line.TrimEnd('\r').Split('|'))
            .Where(fields => fields.Length > 2)
            .Select(fields => fields[2])
            .ToHashSet();
        // Next to each bundle is a file with the same name and the extension ".manifest".
        foreach (var manifest in Directory.GetFiles(root + "/assets", "*.manifest", SearchOption.AllDirectories))
        {
            var file = manifest[..^".manifest".Length];
            var bundle = Path.GetRelativePath(root, file).Replace('\\', '/').ToLowerInvariant();
            if (listedBundles.Contains(bundle))
            {
                DebugUtil.LogI(bundle + " is in the current build");
                continue;
            }
            DebugUtil.LogI(bundle + " is not in the current build");
            PatchedFiles.RemoveRecords([bundle, bundle + ".manifest"]);
            FileUtils.DeleteFile(manifest);
            FileUtils.DeleteFile(file);
        }
    }

    /// <summary>
    /// Tests how patch lists are written and read: writes a list with sample data to the project, then reads the list of the package and
    /// logs its versions.
    /// </summary>
    public static void UpdateInfoTest()
    {
        // The list contains the versions 0.5.5 to 0.1.1. Version 0.5.5 has five patches, and version 0.1.1 has one.
        var list = new VersionUpdateInfo();
        for (var number = 5; number > 0; number--)
        {
            var version = new AppVersion(0, number, number, 0);
            var patches = Enumerable.Range(1, number)
                .Reverse()
                .Select(revision => new PatchInfo { PatchName = revision + ".zip", RevisionNum = revision });
            list.VersionUpdateItems.Add(new() { Version = version, Patches = [.. patches], CrossPatchInfo = new() { Version = version } });
        }
        FileUtils.CreateDirectory(GameConst.GameResourceRootDir);
        FileUtils.WriteFile($"{GameConst.GameResourceRootDir}/{VersionConst.PatchInfoFileName}", Json.Write(list, indent: true));

        if (BuiltIn.Load<TextAsset>("PatchInfo")?.Text is not { } text) return;
        foreach (var item in Json.Read<VersionUpdateInfo>(text).VersionUpdateItems) DebugUtil.LogI(item.Version.ToString());
    }
}
