using Trelm.Content;

namespace Trelm.Tests;

public class AssetRecordTests : LoadingFixture
{
    [Fact]
    public void Invalid_lines_of_the_asset_records_are_skipped()
    {
        Directory.CreateDirectory(PatchFolder);
        // Each line has the form "asset|build number|bundle".
        File.WriteAllText($"{PatchFolder}/{VersionConst.RawFileRecordName}",
            "assets/a.txt|1|first\r\nassets/a.txt|2|second\nassets/b.txt|x|b|more\nassets/c.txt|3\n"
                + "assets/d.txt|4|../../elsewhere\nassets/e.txt|5|/etc/passwd\n");
        var table = HotFixFileMgr.Instance;
        Errors.Clear();
        table.Reload();
        var records = table.assetRecords.Values.Select(record => $"{record.assetName} {record.assetBundleName} {record.buildNumber}");
        // In the line of b.txt, the additional field is ignored, and "x" is no number, so it counts as 0.
        Assert.Equal(["assets/a.txt first 1", "assets/b.txt b 0"], records);
        // Logged are the second record of a.txt, the additional field of b.txt, the missing field of c.txt, and the two bundles that lie
        // outside the content.
        Assert.Equal(5, Errors.Count);
        Assert.Equal("assetPath: (assets/a.txt) found conflict. may file names same but extention diffent", Errors[0]);

        // An asset can also be found by a part of its path, in upper or lower case.
        Assert.Equal("assets/b.txt", table.ConvertOldData("B.TXT")!.assetName);
    }

    [Fact]
    public void Without_a_patch_the_asset_records_of_the_package_are_used()
    {
        // The package contains the asset "a1" in the bundle "a".
        var table = HotFixFileMgr.Instance;
        table.Reload();
        Assert.Equal(("a", true), (table.GetAssetInfo("assets/a1.txt")!.assetBundleName, table.fileExisted));

        // Now the package has no records either.
        BuiltIn.Folder = "";
        table.Reload();
        Assert.Equal((0, false, "No Default HotFixFile Records"), (table.assetRecords.Count, table.fileExisted, Errors[^1]));
    }

    [Fact]
    public void Patched_files_are_used_instead_of_installed_ones()
    {
        WriteBundle(PatchFolder, "b", "patched", "assets/b1.txt");
        var query = ResourcePathMgr.Instance.HotFixQuery;
        Assert.Equal($"{PatchFolder}/b", query.GetFullPath("b"));
        Assert.Equal($"{PackageFolder}/a", query.GetFullPath("a"));
        // The package is assumed to contain every file.
        Assert.Equal($"{PackageFolder}/nowhere", query.GetFullPath("nowhere"));

        // Folders are written with forward slashes, and with a slash at the end.
        Assert.Equal("x/y/", new NormalPathQuery(@"x\y").mBaseDir);
        Assert.Equal("x/y/", new NormalPathQuery("x/y/").mBaseDir);
    }
}
