using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

public sealed class VersionConstTests : ContentFixture
{
    [Theory]
    [InlineData("1.2", 1, 2, 0, 0)]
    [InlineData("1.x.3.4", 1, 0, 3, 4)]
    [InlineData("1.2.3.4.5", 1, 2, 3, 4)]
    public void Missing_and_unreadable_numbers_of_a_version_count_as_zero(string text, int game, int major, int minor, int revision) =>
        Assert.Equal(new AppVersion(game, major, minor, revision), new AppVersion(text));

    [Fact]
    public void Versions_are_compared_number_by_number()
    {
        // The versions are in ascending order, so comparing two of them gives the same result as comparing their indices.
        string[] versions = ["0.0.0.0", "1.2.3.9", "1.2.3.10", "1.2.9.9", "1.3.0.0"];
        for (var i = 0; i < versions.Length; i++)
            for (var j = 0; j < versions.Length; j++)
            {
                var (a, b) = (new AppVersion(versions[i]), new AppVersion(versions[j]));
                Assert.Equal((i < j, i <= j, i > j, i >= j, i == j), (a < b, a <= b, a > b, a >= b, a == b));
            }
        // This method ignores the last number, which is the revision of the content.
        Assert.True(new AppVersion("1.2.3.4").IsSameVersionSame(new AppVersion("1.2.3.9")));
    }

    [Theory]
    [InlineData("Backdoor", true)]
    [InlineData("NONE", false)]
    [InlineData("", false)]
    public void Only_a_package_with_a_build_channel_is_updated(string channel, bool isNeeded)
    {
        Install("1.0.0.0", channel);
        Assert.Equal(isNeeded, VersionConst.NeedVersionUpdate());
    }

    [Fact]
    public void The_build_writes_its_channel_to_the_configuration_and_to_a_source_file()
    {
        // The configuration calls the build channel BackdoorMode.
        const string Channel = "PtrBackdoor";
        var pathBefore = AppConfig.ScriptSourcePath;
        AppConfig.ScriptSourcePath = In("source/AppConfigScript.cs");
        AppConfig.SaveAppConfig(new() { BackdoorMode = Channel });
        VersionConst.Forget();
        Assert.Equal(Channel, VersionConst.AppConfig.BackdoorMode);
        Assert.Contains($"backdoorMode = \"{Channel}\";", File.ReadAllText(AppConfig.ScriptSourcePath));
        AppConfig.ScriptSourcePath = pathBefore;
    }

    [Fact]
    public void Download_addresses_contain_the_build_channel_and_the_version()
    {
        // The installed package has the build channel "Backdoor".
        VersionConst.BackdoorRootUrl = "http://updates";
        VersionConst.HotFixUrl = "http://patches//";        // Only the last slash is removed.
        Assert.Equal("http://updates/AndroidBackdoor.json", VersionConst.VersionBackdoorUrl);
        Assert.Equal("http://updates/AndroidLuaHotFix/Backdoor/LuaHotfix.lua", VersionConst.LuaHotfixUrl);
        // All revisions of a version share a folder, so the revision 7 is not in the address.
        Assert.Equal("http://patches//Android/1.2.3", VersionConst.GetPatchUrl(new AppVersion("1.2.3.7")));
    }

    [Fact]
    public void The_patch_folder_is_searched_for_the_archive_address_before_the_package()
    {
        // HotFixUrl is the address of the patch archives. A slash at its end is removed.
        File.WriteAllText(GameConst.GameResourceRootDir + "/AssetBundleServerURL.txt", "http://installed/");
        BuiltIn.Folder = GameConst.GameResourceRootDir;
        Assert.Equal("http://installed", VersionConst.HotFixUrl);

        // In the patch folder, the file must have the extension .bytes. In the package, any extension is possible.
        VersionConst.Forget();
        Directory.CreateDirectory(VersionConst.PatchResourceRoot);
        File.WriteAllText(VersionConst.PatchResourceRoot + "/AssetBundleServerURL.bytes", "http://patched");
        Assert.Equal("http://patched", VersionConst.HotFixUrl);
    }

    [Fact]
    public void The_current_version_is_the_higher_one_of_the_package_and_the_patches()
    {
        Directory.CreateDirectory(VersionConst.PatchCacheRoot);
        // The installed package has the version 1.0.0.0.
        File.WriteAllText(VersionConst.PatchedVersionPath, """{"GameVersion":1,"MajorVersion":0,"MinorVersion":0,"Revision":4}""");
        Assert.Equal(new AppVersion("1.0.0.4"), VersionConst.CurrentAppVersion);
        Install("1.0.1.0");
        Assert.Equal(new AppVersion("1.0.1.0"), VersionConst.CurrentAppVersion);

        // If the version of the patches cannot be read, it counts as 0.0.0.0.
        File.WriteAllText(VersionConst.PatchedVersionPath, "{");
        Assert.Equal(AppVersion.InitVersion, VersionConst.PatchedVersion);
    }
}
