namespace Trelm.Engine.Tests;

public class BundleTests : ContentFixture
{
    [Fact]
    public void Assets_are_found_by_path_and_destroyed_with_their_bundle()
    {
        var bundle = Open("texts", ("assets/b.txt", "b"), ("assets/A.txt", "a"));
        Assert.Equal(("texts", false), (bundle.Name, bundle.HoldsScenes));
        Assert.Equal(["assets/b.txt", "assets/a.txt"], bundle.AssetNames);
        Assert.Equal(["b", "a"], bundle.LoadAll<TextAsset>().Select(text => text.Text));
        var text = bundle.Load<TextAsset>("ASSETS/a.txt");
        Assert.Same(text, Bundle.Find<TextAsset>("assets/a.txt"));
        // The asset is a text, so it is not found as another type.
        Assert.Null(bundle.Load<GameObject>("assets/a.txt"));

        bundle.Unload();
        Assert.True(text == null && bundle == null);
        Assert.Null(Bundle.Find<TextAsset>("assets/a.txt"));
    }

    [Fact]
    public void Requests_complete_between_frames_and_share_the_asset()
    {
        Write("texts", ("assets/a.txt", "a"u8.ToArray()), ("assets/b.txt", "b"u8.ToArray()));
        var order = new List<string>();
        var opening = Bundle.OpenAsync($"{Folder}/texts");
        opening.Completed += _ => order.Add("open");
        // Reading the result finishes the operation now, but its handlers only run in the next frame.
        var bundle = opening.Result!;

        var first = bundle.LoadAsync("assets/a.txt");
        first.Completed += _ => order.Add("first");
        Assert.Same(first, bundle.LoadAsync("assets/a.txt"));
        var text = first.Get<TextAsset>();
        first.Completed += _ => order.Add("late");
        Assert.Empty(order);
        GameLoop.Step();
        Assert.Equal(["open", "first", "late"], order);
        Assert.Same(text, bundle.Load<TextAsset>("assets/a.txt"));

        var all = bundle.LoadAllAsync<TextAsset>();
        WaitFor(() => all.IsDone, static () => GameLoop.Step());
        Assert.Equal(["a", "b"], all.Result.Select(asset => asset.Text));
        bundle.Unload();
    }

    [Fact]
    public void Assets_to_which_a_template_refers_are_loaded_before_it()
    {
        var bundle = Open("a",
            // This template contains its own path. It must not wait for itself.
            ("assets/a.prefab", """
                { "Gadget": { "Story": "./story.txt", "Panel": "./b.prefab" }, "TextMesh": { "text": "assets/a.prefab" } }
                """),
            ("assets/b.prefab", """{ "Gadget": { "Story": "./story.txt" } }"""), ("assets/story.txt", "long"));
        var request = bundle.LoadAsync("assets/a.prefab");
        WaitFor(() => request.IsDone, static () => GameLoop.Step());
        Assert.Equal("long", request.Get<TemplateTests.Gadget>()!.Panel!.Get<TemplateTests.Gadget>()!.Story!.Text);
    }

    [Fact]
    public void Open_bundle_stays_readable_when_its_file_is_replaced()
    {
        var old = Open("texts", ("assets/a.txt", "old"));
        var replacement = Open("texts", ("assets/a.txt", "new"));
        Assert.Equal("old", old.Load<TextAsset>("assets/a.txt")!.Text);
        Assert.Equal("new", replacement.Load<TextAsset>("assets/a.txt")!.Text);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("no zip at all")]
    public void Missing_or_invalid_file_is_logged_and_gives_no_bundle(string? content)
    {
        var file = $"{Folder}/broken";
        if (content is not null) File.WriteAllText(file, content);
        Assert.Null(Bundle.Open(file));
        Assert.Null(Bundle.OpenAsync(file).Result);
        Assert.Equal(2, Errors.Count);
        Assert.All(Errors, error => Assert.Contains(file, error));
    }

    [Fact]
    public void Asset_with_damaged_bytes_is_not_loaded()
    {
        var file = $"{Folder}/texts";
        var writer = new BundleWriter("texts");
        // The text is stored as a picture, because pictures are not compressed. So its bytes can be found in the file.
        writer.Add(new AssetEntry("assets/a.png", Importers.KindOf("a.txt")), "story"u8.ToArray());
        writer.Write(file);

        // Change one byte of the text.
        var bytes = File.ReadAllBytes(file);
        bytes[bytes.AsSpan().IndexOf("story"u8)]++;
        File.WriteAllBytes(file, bytes);

        var bundle = Bundle.Open(file)!;
        Assert.Null(bundle.Load<TextAsset>("assets/a.png"));
        Assert.Contains("assets/a.png", Assert.Single(Errors));
        bundle.Unload();
    }

    [Fact]
    public void Built_in_assets_are_found_by_name_without_extension()
    {
        File.WriteAllText($"{Folder}/AppConfig.json", "{}");
        BuiltIn.Folder = Folder;
        Assert.Equal("{}", BuiltIn.Load<TextAsset>("AppConfig")!.Text);
        // Neither a part of the name nor the name with its extension is accepted.
        Assert.Null(BuiltIn.Load<TextAsset>("AppConf"));
        Assert.Null(BuiltIn.Load<TextAsset>("AppConfig.json"));
    }
}
