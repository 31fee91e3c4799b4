using Trelm.Content;
using Trelm.Foundation;
using Trelm.Sample.Build;
using Trelm.Sample.Server;

namespace Trelm.Tests;

public sealed class SampleContentTests : ContentFixture
{
    const string Emblem = "assets/trelm/hotfixresources/textures/emblem.png";

    internal static string Sample
    {
        get
        {
            var root = AppContext.BaseDirectory;
            while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
            return $"{root}/sample";
        }
    }

    [Fact]
    public void The_sample_is_made_once_and_brought_up_to_date_by_its_patch()
    {
        GameLayers.Define();
        Assert.Equal([], new ContentBuilder(Sample, In("made")).Build()!);
        Assert.Null(new ContentBuilder(Sample, In("made")).Build());

        App.DataPath = In("made/app");
        BuiltIn.Folder = GameConst.GameResourceRootDir;
        ResourcesMgr.Forget();
        ResourcePathMgr.Forget();
        VersionConst.Forget();
        using var server = ContentServer.Start(In("made/served"));
        VersionConst.BackdoorRootUrl = server.Url;
        ShaderMgr.Instance.Init();
        var before = Colour();

        var update = new GameObject("MainLoop").Add<VersionUpdateSystem>();
        var ended = false;
        update.FinishEvent += _ => ended = true;
        update.ErrorEvent += (error, _) => Assert.Fail(error.ToString());
        update.Init();
        update.Execute();
        RunUntil(() => ended);
        ResourcesMgr.Instance.SoftReset();
        Assert.Equal(VersionConst.ReleasedAppVersion with { Revision = 1 }, VersionConst.CurrentAppVersion);
        Assert.NotEqual(before, Colour());
        ResourcesMgr.Forget();
        ResourcePathMgr.Forget();
    }

    [Fact]
    public void What_a_patch_replaces_counts_as_changed_also_where_it_is_as_long_and_as_old()
    {
        foreach (var text in (string[])["old", "new"])
        {
            var file = In(text + "/assets/texts/a.txt");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, text);
            File.SetLastWriteTimeUtc(file, DateTime.UnixEpoch);
        }
        var old = new Revision(SourceTree.Read([In("old")])).Stamps;
        Assert.NotEqual(old, new Revision(SourceTree.Read([In("old"), In("new")])).Stamps);
        // but not however else its folder is called
        Assert.Equal(old, new Revision(SourceTree.Read([Path.GetRelativePath(".", In("old"))])).Stamps);
    }

    [Fact]
    public void A_source_is_made_anew_also_where_another_as_old_took_its_place()
    {
        Assert.Equal([], BuildWith("assets/texts/a.txt", "short")!);
        Assert.NotNull(BuildWith("assets/texts/a.txt", "somewhat longer"));
    }

    [Theory]
    [InlineData("tables/Csv/.~lock.Kinds.csv#")]
    [InlineData("tables/Csv/.#Kinds.csv")]
    [InlineData("assets/ui/Signs.atlas/Star.svg~")]
    public void What_programs_keep_beside_an_open_file_is_no_source(string file) => Assert.Equal([], BuildWith(file, "somebody")!);

    [Fact]
    public void An_island_has_no_villages_where_there_is_no_room() =>
        Assert.Equal([], BuildWith("assets/maps/a.island", """{ "island": { "width": 60, "height": 40, "tile": 20, "villages": 5, "land": [[0, 0, 10]] }, "things": {}, "map": {} }""")!);

    [Theory]
    [InlineData("assets/maps/a.island", """{ "island": { "width": 60, "height": 40, "tile": 20, "paths": [[]] }, "things": {}, "map": {} }""")]
    [InlineData("assets/trelm/hotfixresources/instancedunits/a.model", "{")]
    [InlineData("assets/texts/a.txt.options", "{")]
    [InlineData("assets/ui/Signs.atlas/notes.txt", "no picture")]
    [InlineData("configuration.json", "{")]
    public void A_mistake_is_told_with_its_file(string source, string text)
    {
        BuildWith("assets/texts/a.txt", "whole");
        var mistake = Assert.ThrowsAny<Exception>(() => BuildWith(source, text));
        // bundles are written side by side
        if (mistake is AggregateException several) mistake = several.InnerException!;
        Assert.Contains(In("small/" + source), Assert.IsType<InvalidDataException>(mistake).Message);
    }

    /// <summary>Makes a sample that holds nothing but one source, which is always as old.</summary>
    List<string>? BuildWith(string source, string text)
    {
        GameLayers.Define();
        Write("tables/Csv/Kinds.csv", "\nid\nkey\nint\n1");
        Write("tables/localization/Designer/Localization.csv", "");
        Write("configuration.json", "{}");
        Write(source, text);
        return new ContentBuilder(In("small"), In("made")).Build();

        void Write(string name, string text)
        {
            var file = In("small/" + name);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, text);
            File.SetLastWriteTimeUtc(file, DateTime.UnixEpoch);
        }
    }

    [Fact]
    public void Content_that_is_made_anew_a_moment_later_is_a_later_version()
    {
        var time = new DateTime(2026, 5, 1, 12, 0, 0);
        Assert.True(ContentBuilder.VersionAt(time.AddSeconds(2)) > ContentBuilder.VersionAt(time));
    }

    /// <summary>Tells the old emblem from the new one.</summary>
    static Color Colour() => ResourcesMgr.Instance.Load<Texture2D>(Emblem, autoRef: false)!.GetPixel(128, 30);

    [Theory]
    [InlineData("box")]
    [InlineData("tube")]
    [InlineData("ball")]
    public void Bodies_show_their_outside(string kind)
    {
        var shape = Shape.Make(kind, new(2f, 3f, 4f), new(0.5f, 0.8f), sides: 6);
        for (var i = 0; i < shape.Triangles.Count; i += 3)
        {
            Vector3 a = shape.Positions[shape.Triangles[i]], b = shape.Positions[shape.Triangles[i + 1]], c = shape.Positions[shape.Triangles[i + 2]];
            var face = Vector3.Cross(b - a, c - a);
            Assert.True(Vector3.Dot(face, a + b + c) > 0f, $"triangle {i / 3} shows its back");
            Assert.True(Vector3.Dot(face, shape.Normals[shape.Triangles[i]]) > 0f, $"the normals of triangle {i / 3} point inwards");
        }
    }
}
