using System.Text;
using Trelm.Content;

namespace Trelm.Tests;

public class ResourcesMgrTests : LoadingFixture
{
    [Fact]
    public void An_asset_goes_when_nobody_has_held_it_for_a_while()
    {
        var text = Manager.Load<TextAsset>("assets/a1.txt", autoRef: true)!;
        Assert.True(Manager.AddRef(text));
        Idle(20f);
        Manager.Unload("assets/a1.txt");
        Idle(20f);
        Manager.Unload(text);
        Idle(14.9f);
        Assert.Same(text, Manager.Load<TextAsset>("assets/a1.txt", autoRef: false));
        Assert.Equal("a1 b1 c1", Holds);
        // the load above was a hit and does not count as a use
        Idle(0.2f);
        Assert.Equal((null, "", true), (Manager.GetAsset<TextAsset>("assets/a1.txt"), Holds, text == null));
    }

    [Fact]
    public void An_asset_that_somebody_destroyed_is_loaded_again()
    {
        EngineObject.DestroyNow(Manager.Load<TextAsset>("assets/a1.txt", autoRef: false));
        TextAsset? again = null;
        Manager.LoadAsync<TextAsset>("assets/a1.txt", text => again = text);
        RunUntil(() => again != null);
        Assert.Same(again, Manager.GetAsset<TextAsset>("assets/a1.txt"));
        Assert.Equal("a1 b1 c1", Holds);
    }

    [Fact]
    public void Without_an_unload_time_everything_stays()
    {
        Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        ResourcesMgr.assetUnloadTime = 0f;
        Idle(1000f);
        Assert.NotNull(Manager.GetAsset<TextAsset>("assets/a1.txt"));
    }

    [Fact]
    public void Bundles_hold_what_they_need_once_and_give_it_back()
    {
        Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        Manager.Load<TextAsset>("assets/a2.txt", autoRef: true);
        Assert.Equal("a2 b1 c1", Holds);
        Idle(16f);
        Assert.Equal("a1 b1 c1", Holds);
        Manager.Unload("assets/a2.txt");
        Idle(16f);
        Assert.Equal("", Holds);
        Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        Assert.Equal("a1 b1 c1", Holds);
    }

    [Fact]
    public void Objects_of_one_file_share_its_references()
    {
        const string path = "assets/panel.prefab";
        Install(new() { ["panels"] = [] }, (path, "panels"));
        var writer = new BundleWriter("panels");
        writer.Add(path, """{ "Light": {} }"""u8.ToArray());
        writer.Write($"{PackageFolder}/panels");
        Restart();
        Manager.Load<GameObject>(path, autoRef: false);
        var panel = Manager.Load<Light>(path, autoRef: true);
        Assert.Same(panel, Manager.Load<Light>(path, autoRef: false));
        Idle(16f);
        Assert.Equal("panels1", Holds);
        Manager.Unload(panel);
        Idle(16f);
        Assert.Equal("", Holds);
    }

    [Fact]
    public void Requests_for_one_asset_share_a_load_and_a_hold()
    {
        var order = new List<string>();
        Manager.LoadAsync<TextAsset>("assets/a1.txt", text => order.Add("first " + text!.Text));
        Manager.LoadAsync<TextAsset>("assets/a1.txt", text => order.Add("second " + text!.Text));
        Manager.LoadAsync<TextAsset>("assets/b1.txt", text => order.Add("other"));
        Assert.Empty(order);
        RunUntil(() => order.Count == 3);
        Assert.Equal(["first installed", "second installed"], order.Where(text => text != "other"));
        Assert.Equal("a1 b2 c2", Holds);
        Manager.LoadAsync<TextAsset>("assets/a1.txt", text => order.Add("at once"));
        Assert.Equal("at once", order[^1]);
    }

    [Fact]
    public void An_asset_is_on_its_way_until_it_is_there()
    {
        var paths = Enumerable.Range(0, 500).Select(static i => $"assets/{i}.txt").ToArray();
        Install(new() { ["many"] = [] }, [.. paths.Select(static path => (path, "many"))]);
        Restart();
        var arrived = 0;
        // so slow that what is due is shared out over frames
        foreach (var path in paths) Manager.LoadAsync<TextAsset>(path, _ => Thread.Sleep(++arrived % 10 == 0 ? 1 : 0));
        RunUntil(() =>
        {
            // what else ends decides where the frames part them
            Scenes.Load("").Completed += static _ => { };
            Assert.All(paths, static path => Assert.True(Loader.IsLoading(path) || Manager.GetAsset<TextAsset>(path) is not null));
            return arrived == paths.Length;
        });
    }

    [Fact]
    public void A_load_that_overtakes_a_request_leaves_one_hold()
    {
        var arrived = 0;
        Manager.LoadAsync<TextAsset>("assets/a1.txt", _ => arrived++);
        Manager.LoadAsync<TextAsset>("assets/a1.txt", _ => arrived++);
        Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        RunUntil(() => arrived == 2);
        Assert.Equal("a1 b1 c1", Holds);
    }

    [Fact]
    public void What_cannot_be_loaded_is_reported_and_holds_nothing()
    {
        File.WriteAllText($"{PackageFolder}/a", "damaged");
        var answers = new List<TextAsset?>();
        Assert.Null(Manager.Load<TextAsset>("assets/a1.txt", autoRef: true));
        Assert.Equal("Load failed: assets/a1.txt. Error: its bundle could not be opened.", Errors[^1]);
        Manager.LoadAsync<TextAsset>("assets/a1.txt", answers.Add);
        RunUntil(() => answers.Count == 1);
        Assert.Null(Manager.Load<TextureOf>("assets/b1.txt", autoRef: true));
        Assert.Equal("LoadAssetFailed: assets/b1.txt", Errors[^1]);
        Assert.Equal("", Holds);

        Errors.Clear();
        Assert.Null(Manager.Load<TextAsset>("assets/unknown.txt", autoRef: false));
        Manager.LoadAsync<TextAsset>("assets/unknown.txt", answers.Add);
        Assert.Collection(Errors, text => Assert.StartsWith("Load failed: assets/unknown.txt", text), text => Assert.StartsWith("LoadAsync failed: assets/unknown.txt", text));

        // a repaired file is found by the next load
        WriteBundle(PackageFolder, "a", "repaired", "assets/a1.txt");
        Assert.Equal("repaired", Manager.Load<TextAsset>("assets/a1.txt", autoRef: false)!.Text);
        Assert.Equal([null], answers);
    }

    sealed class TextureOf : EngineObject;

    [Fact]
    public void Scripts_load_ahead_and_hear_when_what_they_asked_for_is_there()
    {
        AssetPathQuery.ResourceProxies = _ => new() { resPath = "assets/b1.txt" };
        var heard = new List<string>();
        ResourcesUtil.AssetLoaded = (path, asset) => heard.Add($"{path} {(asset as TextAsset)?.Text}");
        ResourcesUtil.WarmUpGameRes("any");
        ResourcesUtil.LoadAssetAsync("assets/a1.txt");
        RunUntil(() => heard.Count == 1 && !ResourcesUtil.IsLoading("assets/b1.txt"));
        Assert.Equal("assets/a1.txt installed", heard[0]);
        Assert.NotNull(Manager.GetAsset<TextAsset>("assets/b1.txt"));
    }

    [Fact]
    public void Scripts_name_their_render_textures_below_the_folder_of_the_content()
    {
        const string path = "assets/trelm/hotfixresources/views/unit.rendertexture";
        Install(new() { ["views"] = [] }, (path, "views"));
        var writer = new BundleWriter("views");
        writer.Add(path, """{ "width": 64, "height": 32 }"""u8.ToArray());
        writer.Write($"{PackageFolder}/views");
        Restart();
        Assert.Equal(64, ResourcesUtil.LoadRenderTexture("Views/Unit.rendertexture")?.Width);
    }

    [Fact]
    public void A_soft_reset_brings_patched_content_but_for_what_is_excluded()
    {
        var kept = Manager.Load<TextAsset>("assets/b1.txt", autoRef: false);
        var dropped = Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        var late = new List<TextAsset?>();
        Manager.LoadAsync<TextAsset>("assets/a2.txt", late.Add);

        foreach (var (bundle, path) in new[] { ("a", "assets/a1.txt"), ("b", "assets/b1.txt") }) WriteBundle(PatchFolder, bundle, "patched", path);
        File.WriteAllLines($"{PatchFolder}/{VersionConst.RawFileRecordName}", ["assets/a1.txt|8|a", "assets/b1.txt|8|b"]);
        Manager.AddSoftResetExclude("assets/b1.txt");
        Manager.SoftReset();
        Assert.Equal((true, "installed"), (dropped == null, kept!.Text));
        Assert.Equal("b2 c2", Holds);
        Assert.Equal("patched", Manager.Load<TextAsset>("assets/a1.txt", autoRef: false)!.Text);
        Assert.Same(kept, Manager.Load<TextAsset>("assets/b1.txt", autoRef: false));
        for (var i = 0; i < 20; i++) GameLoop.Step(0f);
        Assert.Empty(late);

        Manager.SoftReset();
        Assert.Equal("", Holds);
        Assert.Equal("patched", Manager.Load<TextAsset>("assets/b1.txt", autoRef: false)!.Text);
    }

    [Fact]
    public void Bundles_that_a_soft_reset_spares_keep_count_of_their_holds()
    {
        // excluded before anything of it is open: it takes the holds on what it needs later
        Manager.AddSoftResetExclude("assets/a1.txt");
        Manager.SoftReset();
        Manager.Load<TextAsset>("assets/a1.txt", autoRef: false);
        Assert.Equal("a1 b1 c1", Holds);
        Manager.SoftReset();

        // excluded while it loads: whoever asks after the reset shares that load
        var arrived = 0;
        Manager.LoadAsync<TextAsset>("assets/b1.txt", _ => arrived++);
        Manager.AddSoftResetExclude("assets/b1.txt");
        Manager.SoftReset();
        Manager.LoadAsync<TextAsset>("assets/b1.txt", _ => arrived++);
        RunUntil(() => arrived == 2);
        Assert.Equal("b1 c1", Holds);
    }

    [Fact]
    public void A_reset_forgets_bundles_that_are_still_opening()
    {
        var answers = new List<string>();
        Manager.LoadAsync<TextAsset>("assets/a1.txt", _ => answers.Add("before"));
        Manager.Reset();
        Manager.LoadAsync<TextAsset>("assets/a1.txt", text => answers.Add("after " + text!.Text));
        RunUntil(() => answers.Count > 0);
        Assert.Equal("after installed", Assert.Single(answers));
        Assert.Equal("a1 b1 c1", Holds);
    }

    [Fact]
    public void An_asset_comes_although_its_bundle_closes_while_it_opens()
    {
        var answers = new List<TextAsset?>();
        Manager.LoadAsync<TextAsset>("assets/a1.txt", answers.Add);
        // in vain, and the only hold so far
        Assert.Null(Manager.Load<TextureOf>("assets/a2.txt", autoRef: false));
        Manager.LoadAsync<TextAsset>("assets/a2.txt", answers.Add);
        RunUntil(() => answers.Count == 2);
        Assert.DoesNotContain(null, answers);
        Assert.Equal("a2 b1 c1", Holds);
    }

    [Fact]
    public void A_change_of_scenes_outlives_a_warm_up_and_a_soft_reset()
    {
        const string path = "assets/trelm/scenes/battlemap.zorab";
        Install(new() { ["maps"] = [] }, (path, "maps"));
        Restart();
        ResourcesUtil.WarmUpAsset(path);
        Loader.LoadScene("BattleMap", false);
        Manager.SoftReset();
        // another one while it is read
        RunUntil(() => !Loader.IsLoading(path));
        Manager.SoftReset();
        RunUntil(() => Scenes.FindObject("Flag") is not null);
        Assert.Equal("maps1", Holds);
    }

    [Fact]
    public void A_scene_that_is_read_slowly_takes_no_place_from_a_later_one()
    {
        const string Slow = "assets/trelm/scenes/slow.zorab";
        Install(new() { ["slow"] = [], ["quick"] = [] }, (Slow, "slow"), ("assets/trelm/scenes/quick.zorab", "quick"));
        var slow = new BundleWriter("slow", scenes: true);
        slow.Add(Slow, Encoding.UTF8.GetBytes($$"""{ "objects": { {{string.Join(',', Enumerable.Range(0, 20_000).Select(static i => $"\"{i}\": {{}}"))}} } }"""));
        slow.Write($"{PackageFolder}/slow");
        Restart();
        Loader.LoadScene("Slow", false);
        Loader.LoadScene("Quick", false);
        RunUntil(() => Scenes.FindObject("Flag") is not null);
        var reading = Bundle.LoadFoundAsync(Slow)!;
        RunUntil(() => reading.IsDone);
        GameLoop.Step(0f);
        GameLoop.Step(0f);
        Assert.NotNull(Scenes.FindObject("Flag"));
    }

    [Fact]
    public void Scenes_come_from_their_bundle_or_from_the_package()
    {
        Install(new() { ["maps"] = [] }, ("assets/trelm/scenes/battlemap.zorab", "maps"));
        Directory.CreateDirectory($"{Trelm.Foundation.GameConst.GameResourceRootDir}/Scenes");
        File.WriteAllText($"{Trelm.Foundation.GameConst.GameResourceRootDir}/Scenes/RestartGame.zorab", """{ "objects": { "Curtain": {} } }""");
        BuiltIn.Folder = Trelm.Foundation.GameConst.GameResourceRootDir;
        Restart();
        var before = new GameObject("before");
        Assert.True(Loader.LoadScene("BattleMap", false));
        RunUntil(() => Scenes.FindObject("Flag") is not null);
        Assert.Equal((true, "maps1"), (before == null, Holds));
        Assert.False(Loader.LoadScene("RestartGame", true));
        GameLoop.Step(0f);
        Assert.NotNull(Scenes.FindObject("Curtain"));
        Assert.NotNull(Scenes.FindObject("Flag"));
    }
}
