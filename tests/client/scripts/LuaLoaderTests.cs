using System.Text;
using Trelm.Scripts;

namespace Trelm.Tests;

public sealed class LuaLoaderTests : LoadingFixture
{
    readonly LuaLoader loader = new();

    static void WriteScripts(string bundle, string text, params string[] scripts) =>
        WriteBundle(PackageFolder, $"{LuaConst.LuaPrefixPath}/{bundle}", text, [.. scripts.Select(script => $"{LuaConst.LuaPrefixPath}/{script}")]);

    [Theory]
    [InlineData("logic/ui/main", "logic/ui/main.lua.bytes")]
    [InlineData("Logic.UI.Main", "logic/ui/main.lua.bytes")]      // as require asks for it
    [InlineData("proto/game.proto", "proto/game.proto.bytes")]
    [InlineData("Foo.lua", "foo.lua.bytes")]
    public void Scripts_are_found_by_their_names_in_the_bundles(string name, string asset)
    {
        WriteScripts("lua.zorab3d", "return 1", asset);
        var complete = 0;
        loader.OnLoadCompleteEvent = () => complete++;
        loader.AddBundleAsync("lua.zorab3d");
        RunUntil(() => complete > 0);
        Assert.Equal("return 1", Encoding.UTF8.GetString(loader.Read(name, out var chunkName)!));
        Assert.Equal("@" + name, chunkName);
    }

    [Fact]
    public void All_bundles_arrive_before_the_start_goes_on_and_the_first_script_of_a_name_stays()
    {
        WriteScripts("a.zorab3d", "first", "same.lua.bytes");
        WriteScripts("b.zorab3d", "second", "same.lua.bytes", "other.lua.bytes");
        var complete = 0;
        loader.OnLoadCompleteEvent = () => complete++;
        WriteScripts("c.zorab3d", "third", "third.lua.bytes");
        foreach (var bundle in (string[])["a.zorab3d", "a.zorab3d", "c.zorab3d"]) loader.AddBundleAsync(bundle);
        RunUntil(() => complete > 0);
        Assert.Equal((1, "third"), (complete, Encoding.UTF8.GetString(loader.Read("third", out _)!)));
        loader.AddBundleAsync("b.zorab3d");
        RunUntil(() => complete == 2);
        Assert.Equal("first", Encoding.UTF8.GetString(loader.Read("same", out _)!));
        Assert.Equal("second", Encoding.UTF8.GetString(loader.Read("other", out _)!));
        Assert.Equal(["assets/temp/lua/same.lua.bytes"], Errors);
    }

    [Fact]
    public void Scripts_keep_their_names_beside_what_is_no_text()
    {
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
    public void A_missing_bundle_is_reported_and_ends_the_start()
    {
        var failed = false;
        loader.OnLoadFailedEvent = () => failed = true;
        loader.OnLoadCompleteEvent = () => Assert.Fail("It never completes.");
        loader.AddBundleAsync("lost.zorab3d");
        RunUntil(() => failed);
        Assert.Contains("AddBundle fail. bundleName:assets/temp/lua/lost.zorab3d", Errors[^1]);
    }

    [Fact]
    public void A_start_fails_once_however_many_bundles_are_missing()
    {
        var failed = 0;
        LuaMgr.OnStartFailed = () => failed++;
        new LuaMgr().Start(new GameObject("main").Transform);
        RunUntil(() => Errors.Count(static error => error.Contains("AddBundle fail")) == 14);
        Assert.Equal(1, failed);
    }
}
