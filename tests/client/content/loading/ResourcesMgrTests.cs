using System.Text;
using Trelm.Content;

namespace Trelm.Tests;

public class ResourcesMgrTests : LoadingFixture
{
    [Fact]
    public void An_asset_without_references_is_unloaded_after_a_while()
    {
        // Unused assets are unloaded after 15 seconds. This one is in use until both references are released.
        var text = Manager.Load<TextAsset>("assets/a1.txt", autoRef: true)!;
        Assert.True(Manager.AddRef(text));
        Idle(20f);
        Manager.Unload("assets/a1.txt");
        Idle(20f);
        Manager.Unload(text);

        Idle(14.9f);
        Assert.Same(text, Manager.Load<TextAsset>("assets/a1.txt", autoRef: false));
        Assert.Equal(CountsWithOneAsset, ReferenceCounts);

        // The asset was cached, so loading it again does not count as a use. After 15.1 seconds, it is destroyed, and its bundles close.
        Idle(0.2f);
        Assert.Equal((null, "", true), (Manager.GetAsset<TextAsset>("assets/a1.txt"), ReferenceCounts, text == null));
    }

    [Fact]
    public void A_destroyed_asset_is_loaded_again()
    {
        EngineObject.DestroyNow(Manager.Load<TextAsset>("assets/a1.txt", autoRef: false));
        TextAsset? reloaded = null;
        Manager.LoadAsync<TextAsset>("assets/a1.txt", text => reloaded = text);
        RunUntil(() => reloaded != null);
        Assert.Same(reloaded, Manager.GetAsset<TextAsset>("assets/a1.txt"));
        Assert.Equal(CountsWithOneAsset, ReferenceCounts);
    }

    [Fact]
    public void Without_an_unload_time_assets_are_never_unloaded()
    {
        Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        ResourcesMgr.assetUnloadTime = 0f;
        Idle(1000f);
        Assert.NotNull(Manager.GetAsset<TextAsset>("assets/a1.txt"));
    }

    [Fact]
    public void A_bundle_adds_one_reference_to_each_dependency_and_releases_it_when_it_closes()
    {
        // The bundle "a" contains both assets and depends on the bundles "b" and "c". With autoRef, an asset stays loaded until Unload is
        // called. Without it, the asset is unused from the start.
        Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        Manager.Load<TextAsset>("assets/a2.txt", autoRef: true);
        Assert.Equal("a:2 b:1 c:1", ReferenceCounts);

        // Unused assets are unloaded after 15 seconds.
        Idle(16f);
        Assert.Equal("a:1 b:1 c:1", ReferenceCounts);
        Manager.Unload("assets/a2.txt");
        Idle(16f);
        Assert.Equal("", ReferenceCounts);

        // The bundles are opened again, with the same references as before.
        Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        Assert.Equal("a:1 b:1 c:1", ReferenceCounts);
    }

    [Fact]
    public void Objects_of_one_file_share_its_references()
    {
        const string path = "assets/panel.prefab";
        Install(new() { ["panels"] = [] }, (path, "panels"));
        // The file contains an object with a light. It can be loaded as the object or as the light.
        var writer = new BundleWriter("panels");
        writer.Add(path, """{ "Light": {} }"""u8.ToArray());
        writer.Write($"{PackageFolder}/panels");
        Restart();
        // Only the load with autoRef adds a reference to the asset, which Unload releases below.
        Manager.Load<GameObject>(path, autoRef: false);
        var light = Manager.Load<Light>(path, autoRef: true);
        Assert.Same(light, Manager.Load<Light>(path, autoRef: false));

        // Both objects share one reference to the bundle "panels". The light is in use, so the bundle stays open.
        Idle(16f);
        Assert.Equal("panels:1", ReferenceCounts);

        // When neither object has been in use for 15 seconds, the bundle is closed.
        Manager.Unload(light);
        Idle(16f);
        Assert.Equal("", ReferenceCounts);
    }

    [Fact]
    public void Requests_for_the_same_asset_share_one_load_and_one_reference()
    {
        var order = new List<string>();
        Manager.LoadAsync<TextAsset>("assets/a1.txt", text => order.Add("first " + text!.Text));
        Manager.LoadAsync<TextAsset>("assets/a1.txt", text => order.Add("second " + text!.Text));
        Manager.LoadAsync<TextAsset>("assets/b1.txt", text => order.Add("other"));
        Assert.Empty(order);        // No callback runs before the request returns.
        RunUntil(() => order.Count == 3);
        Assert.Equal(["first installed", "second installed"], order.Where(text => text != "other"));
        // The bundle "a" depends on "b" and "c", and "b" depends on "c". The asset "b1" adds one more reference to "b".
        Assert.Equal("a:1 b:2 c:2", ReferenceCounts);

        // The asset is cached now, so the callback runs immediately.
        Manager.LoadAsync<TextAsset>("assets/a1.txt", text => order.Add("at once"));
        Assert.Equal("at once", order[^1]);
    }

    [Fact]
    public void An_asset_counts_as_loading_until_it_is_cached()
    {
        var paths = Enumerable.Range(0, 500).Select(static i => $"assets/{i}.txt").ToArray();
        Install(new() { ["many"] = [] }, [.. paths.Select(static path => (path, "many"))]);
        Restart();
        var arrived = 0;
        // The callbacks are so slow that they are spread over several frames.
        foreach (var path in paths) Manager.LoadAsync<TextAsset>(path, _ => Thread.Sleep(++arrived % 10 == 0 ? 1 : 0));
        RunUntil(() =>
        {
            // When the time for a frame is over, the engine leaves the remaining callbacks for the next frame. An additional callback in
            // each frame changes which ones are left.
            AddEmptyCallback();
            // Whichever callbacks are left, each asset has to be either loading or cached.
            Assert.All(paths, static path => Assert.True(Loader.IsLoading(path) || Manager.GetAsset<TextAsset>(path) is not null));
            return arrived == paths.Length;
        });

        // Loading a scene with an empty name loads nothing, but still calls the callback.
        static void AddEmptyCallback() => Scenes.Load("").Completed += static _ => { };
    }

    [Fact]
    public void Loading_an_asset_at_once_during_a_request_adds_no_second_reference()
    {
        var arrived = 0;
        Manager.LoadAsync<TextAsset>("assets/a1.txt", _ => arrived++);
        Manager.LoadAsync<TextAsset>("assets/a1.txt", _ => arrived++);
        // This call loads the asset at once, without waiting for the requests. Both this load and the requests add a reference to the
        // bundle "a", but only one of the two may be left at the end.
        Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        RunUntil(() => arrived == 2);
        Assert.Equal(CountsWithOneAsset, ReferenceCounts);
    }

    [Fact]
    public void A_failed_load_is_logged_and_leaves_no_references()
    {
        // The asset a1 cannot be loaded because its bundle is damaged, and b1 because it has another type.
        File.WriteAllText($"{PackageFolder}/a", "damaged");
        var results = new List<TextAsset?>();
        Assert.Null(Manager.Load<TextAsset>("assets/a1.txt", autoRef: true));
        Assert.Equal("Load failed: assets/a1.txt. Error: its bundle could not be opened.", Errors[^1]);
        Manager.LoadAsync<TextAsset>("assets/a1.txt", results.Add);
        RunUntil(() => results.Count == 1);
        Assert.Null(Manager.Load<OtherAsset>("assets/b1.txt", autoRef: true));
        Assert.Equal("LoadAssetFailed: assets/b1.txt", Errors[^1]);
        Assert.Equal("", ReferenceCounts);

        // The asset records do not list this path. The load cannot start, so its callback never runs.
        Errors.Clear();
        Assert.Null(Manager.Load<TextAsset>("assets/unknown.txt", autoRef: false));
        Manager.LoadAsync<TextAsset>("assets/unknown.txt", results.Add);
        Assert.Collection(
            Errors,
            text => Assert.StartsWith("Load failed: assets/unknown.txt", text),
            text => Assert.StartsWith("LoadAsync failed: assets/unknown.txt", text));

        // After the file was repaired, the next load succeeds.
        WriteBundle(PackageFolder, "a", "repaired", "assets/a1.txt");
        Assert.Equal("repaired", Manager.Load<TextAsset>("assets/a1.txt", autoRef: false)!.Text);
        // Only the first request has called its callback, with null.
        Assert.Equal([null], results);
    }

    /// <summary>A type that none of the assets has, so that loading it fails.</summary>
    sealed class OtherAsset : EngineObject;

    [Fact]
    public void Scripts_can_load_assets_in_the_background_and_are_informed_when_they_are_ready()
    {
        // Every resource ID stands for the asset b1.
        AssetPathQuery.ResourceProxies = _ => new() { resPath = "assets/b1.txt" };
        var loaded = new List<string>();
        ResourcesUtil.AssetLoaded = (path, asset) => loaded.Add($"{path} {(asset as TextAsset)?.Text}");
        // Load b1 as the template of a resource, and a1 by its path. Only the second call informs the scripts.
        ResourcesUtil.WarmUpGameRes("any");
        ResourcesUtil.LoadAssetAsync("assets/a1.txt");
        RunUntil(() => loaded.Count == 1 && !ResourcesUtil.IsLoading("assets/b1.txt"));
        Assert.Equal("assets/a1.txt installed", loaded[0]);
        Assert.NotNull(Manager.GetAsset<TextAsset>("assets/b1.txt"));
    }

    [Fact]
    public void Scripts_load_render_textures_by_their_path_in_the_content_folder()
    {
        const string path = "assets/trelm/hotfixresources/views/unit.rendertexture";
        Install(new() { ["views"] = [] }, (path, "views"));
        // Install has written a text to this path. Replace it by a render texture.
        var writer = new BundleWriter("views");
        writer.Add(path, """{ "width": 64, "height": 32 }"""u8.ToArray());
        writer.Write($"{PackageFolder}/views");
        Restart();
        Assert.Equal(64, ResourcesUtil.LoadRenderTexture("Views/Unit.rendertexture")?.Width);
    }

    [Fact]
    public void A_soft_reset_loads_patched_content_except_for_excluded_assets()
    {
        // The bundle "a" depends on "b" and "c", and "b" depends on "c".
        var kept = Manager.Load<TextAsset>("assets/b1.txt", autoRef: false);
        var dropped = Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        var late = new List<TextAsset?>();
        Manager.LoadAsync<TextAsset>("assets/a2.txt", late.Add);

        // A patch replaces both bundles. Its records have the form "asset|build number|bundle". Only the asset b1 is excluded from the
        // reset.
        WriteBundle(PatchFolder, "a", "patched", "assets/a1.txt");
        WriteBundle(PatchFolder, "b", "patched", "assets/b1.txt");
        File.WriteAllLines($"{PatchFolder}/{VersionConst.RawFileRecordName}", ["assets/a1.txt|8|a", "assets/b1.txt|8|b"]);
        Manager.AddSoftResetExclude("assets/b1.txt");
        Manager.SoftReset();
        // The asset a1 was destroyed, so it equals null.
        Assert.Equal((true, "installed"), (dropped == null, kept!.Text));
        // The reset has closed "a", but has not released its references to "b" and "c". So "b" still has a reference from "a" and one from
        // the asset b1, and "c" has one from "a" and one from "b".
        Assert.Equal("b:2 c:2", ReferenceCounts);
        Assert.Equal("patched", Manager.Load<TextAsset>("assets/a1.txt", autoRef: false)!.Text);
        Assert.Same(kept, Manager.Load<TextAsset>("assets/b1.txt", autoRef: false));
        // The reset has cancelled the load of a2, so its callback never runs.
        for (var i = 0; i < 20; i++) GameLoop.Step(0f);
        Assert.Empty(late);

        // An exclusion applies only to one reset, so this one also replaces b1.
        Manager.SoftReset();
        Assert.Equal("", ReferenceCounts);
        Assert.Equal("patched", Manager.Load<TextAsset>("assets/b1.txt", autoRef: false)!.Text);
    }

    [Fact]
    public void Bundles_that_a_soft_reset_keeps_have_correct_reference_counts()
    {
        // This asset is excluded from the reset, but its bundle "a" is not open yet. Only the first use of "a" adds references to its
        // dependencies "b" and "c". So the reset must not count as the first use.
        Manager.AddSoftResetExclude("assets/a1.txt");
        Manager.SoftReset();
        Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        Assert.Equal(CountsWithOneAsset, ReferenceCounts);
        // An exclusion applies only to one reset, so this one closes all bundles.
        Manager.SoftReset();

        // The asset is excluded while it is being loaded. The reset lets this load continue, and a later request joins it. So both requests
        // share one reference to the bundle "b", which has one to its dependency "c".
        var arrived = 0;
        Manager.LoadAsync<TextAsset>("assets/b1.txt", _ => arrived++);
        Manager.AddSoftResetExclude("assets/b1.txt");
        Manager.SoftReset();
        Manager.LoadAsync<TextAsset>("assets/b1.txt", _ => arrived++);
        RunUntil(() => arrived == 2);
        Assert.Equal("b:1 c:1", ReferenceCounts);
    }

    [Fact]
    public void A_reset_cancels_loads_whose_bundles_are_still_being_opened()
    {
        var results = new List<string>();
        Manager.LoadAsync<TextAsset>("assets/a1.txt", _ => results.Add("before"));
        Manager.Reset();
        Manager.LoadAsync<TextAsset>("assets/a1.txt", text => results.Add("after " + text!.Text));
        RunUntil(() => results.Count > 0);
        // The text of each installed asset is "installed".
        Assert.Equal("after installed", Assert.Single(results));
        Assert.Equal(CountsWithOneAsset, ReferenceCounts);
    }

    [Fact]
    public void An_asset_is_loaded_even_if_its_bundle_is_closed_while_it_is_being_opened()
    {
        var results = new List<TextAsset?>();
        Manager.LoadAsync<TextAsset>("assets/a1.txt", results.Add);
        // This load fails, because the asset has another type. The bundle is closed then: the running load of a1 will add its reference to
        // the bundle only after opening it, so there is no reference yet.
        Assert.Null(Manager.Load<OtherAsset>("assets/a2.txt", autoRef: false));
        Manager.LoadAsync<TextAsset>("assets/a2.txt", results.Add);
        RunUntil(() => results.Count == 2);
        Assert.DoesNotContain(null, results);
        Assert.Equal(CountsWithTwoAssets, ReferenceCounts);
    }

    [Fact]
    public void A_scene_is_loaded_despite_a_warm_up_and_soft_resets()
    {
        const string path = "assets/trelm/scenes/battlemap.zorab";
        Install(new() { ["maps"] = [] }, (path, "maps"));
        Restart();
        ResourcesUtil.WarmUpAsset(path);
        Loader.LoadScene("BattleMap", isAdditive: false);
        Manager.SoftReset();
        // When IsLoading returns false, the bundle is open, but the scene is still being read from it. Reset again at this moment.
        RunUntil(() => !Loader.IsLoading(path));
        Manager.SoftReset();
        // The scene contains an object with the name "Flag".
        RunUntil(() => Scenes.FindObject("Flag") is not null);
        Assert.Equal("maps:1", ReferenceCounts);
    }

    [Fact]
    public void A_scene_that_loads_slowly_does_not_replace_one_that_was_requested_later()
    {
        const string Slow = "assets/trelm/scenes/slow.zorab";
        Install(new() { ["slow"] = [], ["quick"] = [] }, (Slow, "slow"), ("assets/trelm/scenes/quick.zorab", "quick"));
        var slow = new BundleWriter("slow", scenes: true);
        var objects = string.Join(',', Enumerable.Range(0, 20_000).Select(static i => $"\"{i}\": {{}}"));
        slow.Add(Slow, Encoding.UTF8.GetBytes($$"""{ "objects": { {{objects}} } }"""));
        slow.Write($"{PackageFolder}/slow");
        Restart();
        Loader.LoadScene("Slow", isAdditive: false);
        Loader.LoadScene("Quick", isAdditive: false);
        // Only the scene "Quick" contains an object with the name "Flag".
        RunUntil(() => Scenes.FindObject("Flag") is not null);
        // Wait until the slow scene has been read, too. To know this, read it once more. The second reading has begun later and takes as
        // long as the first one, so it also ends later.
        var reading = Bundle.LoadFoundAsync(Slow)!;
        RunUntil(() => reading.IsDone);
        // In the next two frames, the slow scene must not replace the quick one.
        GameLoop.Step(0f);
        GameLoop.Step(0f);
        Assert.NotNull(Scenes.FindObject("Flag"));
    }

    [Fact]
    public void Scenes_are_loaded_from_a_bundle_or_else_from_the_package()
    {
        Install(new() { ["maps"] = [] }, ("assets/trelm/scenes/battlemap.zorab", "maps"));
        var root = Trelm.Foundation.GameConst.GameResourceRootDir;
        Directory.CreateDirectory($"{root}/Scenes");
        File.WriteAllText($"{root}/Scenes/RestartGame.zorab", """{ "objects": { "Curtain": {} } }""");
        BuiltIn.Folder = root;
        Restart();

        // The scene in the bundle contains an object with the name "Flag". It replaces the current scene, whose objects are destroyed and
        // then equal null.
        var before = new GameObject("before");
        Assert.True(Loader.LoadScene("BattleMap", isAdditive: false));
        RunUntil(() => Scenes.FindObject("Flag") is not null);
        Assert.Equal((true, "maps:1"), (before == null, ReferenceCounts));

        // This scene is in no bundle, but in a file of the package. LoadScene also loads such a scene, but returns false. With isAdditive,
        // the scene is added to the current one.
        Assert.False(Loader.LoadScene("RestartGame", isAdditive: true));
        GameLoop.Step(0f);
        Assert.NotNull(Scenes.FindObject("Curtain"));
        Assert.NotNull(Scenes.FindObject("Flag"));
    }
}
