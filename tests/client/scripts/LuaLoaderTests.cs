using System.Text;
using Trelm.Scripts;

namespace Trelm.Tests;

/// <summary>The loader that reads scripts from bundles.</summary>
public sealed class LuaLoaderTests : LoadingFixture
{
    readonly LuaLoader loader = new();

    /// <summary>Writes a bundle in which all scripts have the same text.</summary>
    static void WriteScripts(string bundle, string text, params string[] scripts)
    {
        string[] paths = [.. scripts.Select(script => $"{LuaConst.LuaPrefixPath}/{script}")];
        WriteBundle(PackageFolder, $"{LuaConst.LuaPrefixPath}/{bundle}", text, paths);
    }

    [Theory]
    [InlineData("logic/ui/main", "logic/ui/main.lua.bytes")]
    [InlineData("Logic.UI.Main", "logic/ui/main.lua.bytes")]      // Scripts write module names like this.
    [InlineData("proto/game.proto", "proto/game.proto.bytes")]
    [InlineData("Foo.lua", "foo.lua.bytes")]
    public void Script_is_found_in_its_bundle_by_name(string name, string asset)
    {
        WriteScripts("lua.zorab3d", "return 1", asset);
        var completedCount = 0;
        loader.OnLoadCompleteEvent = () => completedCount++;
        loader.AddBundleAsync("lua.zorab3d");
        RunUntil(() => completedCount > 0);
        Assert.Equal("return 1", Encoding.UTF8.GetString(loader.Read(name, out var chunkName)!));
        Assert.Equal("@" + name, chunkName);        // In Lua, an "@" marks the name of a file.
    }

    [Fact]
    public void Load_completes_after_all_bundles_and_duplicate_scripts_are_ignored()
    {
        WriteScripts("a.zorab3d", "from a", "same.lua.bytes");
        WriteScripts("b.zorab3d", "from b", "last.lua.bytes");
        WriteScripts("c.zorab3d", "from c", "same.lua.bytes", "other.lua.bytes");
        var completedCount = 0;
        loader.OnLoadCompleteEvent = () => completedCount++;

        // A bundle that is requested twice is read once. The completion is reported when the last bundle has been read.
        foreach (var bundle in (string[])["a.zorab3d", "a.zorab3d", "b.zorab3d"]) loader.AddBundleAsync(bundle);
        RunUntil(() => completedCount > 0);
        Assert.Equal((1, "from b"), (completedCount, Encoding.UTF8.GetString(loader.Read("last", out _)!)));

        // The next bundle contains another script with the same path. The first script stays, and the path is logged as an error.
        loader.AddBundleAsync("c.zorab3d");
        RunUntil(() => completedCount == 2);
        Assert.Equal("from a", Encoding.UTF8.GetString(loader.Read("same", out _)!));
        Assert.Equal("from c", Encoding.UTF8.GetString(loader.Read("other", out _)!));
        Assert.Equal(["assets/temp/lua/same.lua.bytes"], Errors);
    }

    [Fact]
    public void Other_assets_in_a_bundle_do_not_mix_up_the_scripts()
    {
        // The first asset of this bundle is no script.
        var writer = new BundleWriter("mixed");
        writer.Add("assets/temp/lua/icon.png", [1, 2, 3]);
        writer.Add("assets/temp/lua/a.lua.bytes", "return 'a'"u8.ToArray());
        writer.Add("assets/temp/lua/b.lua.bytes", "return 'b'"u8.ToArray());
        writer.Write($"{PackageFolder}/assets/temp/lua/lua.zorab3d");
        var complete = false;
        loader.OnLoadCompleteEvent = () => complete = true;
        loader.AddBundleAsync("lua.zorab3d");
        RunUntil(() => complete);
        Assert.Equal("return 'a'", Encoding.UTF8.GetString(loader.Read("a", out _)!));
    }

    [Fact]
    public void Missing_bundle_is_reported_and_prevents_the_start()
    {
        var failed = false;
        loader.OnLoadFailedEvent = () => failed = true;
        loader.OnLoadCompleteEvent = () => Assert.Fail("Loading cannot complete without the bundle.");
        loader.AddBundleAsync("lost.zorab3d");
        RunUntil(() => failed);
        Assert.Contains("AddBundle fail. bundleName:assets/temp/lua/lost.zorab3d", Errors[^1]);
    }

    [Fact]
    public void Failed_start_is_reported_once_for_many_missing_bundles()
    {
        // The scripts of the game are in 14 bundles, and none of them exists here.
        const int BundleCount = 14;
        var failureCount = 0;
        LuaMgr.OnStartFailed = () => failureCount++;
        new LuaMgr().Start(new GameObject("main").Transform);
        RunUntil(() => Errors.Count(static error => error.Contains("AddBundle fail")) == BundleCount);
        Assert.Equal(1, failureCount);
    }
}
