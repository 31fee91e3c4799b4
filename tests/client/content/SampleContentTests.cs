using Trelm.Content;
using Trelm.Foundation;
using Trelm.Sample.Build;
using Trelm.Sample.Server;

namespace Trelm.Tests;

public sealed class SampleContentTests : ContentFixture
{
    const string Emblem = "assets/trelm/hotfixresources/textures/emblem.png";

    /// <summary>The source of an island with a path that has no points, which is an error.</summary>
    const string IslandWithEmptyPath =
        """{ "island": { "width": 60, "height": 40, "tile": 20, "paths": [[]] }, "things": {}, "map": {} }""";

    /// <summary>Path of the folder with the sources of the sample.</summary>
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
    public void The_sample_content_is_built_once_and_updated_by_its_patch()
    {
        GameLayers.Define();
        // The first build finds no faults in the content. The second one has nothing to do, so it returns null.
        Assert.Equal([], new ContentBuilder(Sample, In("made")).Build()!);
        Assert.Null(new ContentBuilder(Sample, In("made")).Build());

        // Start the client with this content, as if it had been installed.
        App.DataPath = In("made/app");
        BuiltIn.Folder = GameConst.GameResourceRootDir;
        ResourcesMgr.Forget();
        ResourcePathMgr.Forget();
        VersionConst.Forget();
        using var server = ContentServer.Start(In("made/served"));
        VersionConst.BackdoorRootUrl = server.Url;
        ShaderMgr.Instance.Init();
        var before = GetEmblemColour();

        // The patch leads to revision 1, and changes the emblem.
        var update = new GameObject("MainLoop").Add<VersionUpdateSystem>();
        var isFinished = false;
        update.FinishEvent += _ => isFinished = true;
        update.ErrorEvent += (error, _) => Assert.Fail(error.ToString());
        update.Init();
        update.Execute();
        RunUntil(() => isFinished);
        ResourcesMgr.Instance.SoftReset();
        Assert.Equal(VersionConst.ReleasedAppVersion with { Revision = 1 }, VersionConst.CurrentAppVersion);
        Assert.NotEqual(before, GetEmblemColour());
        ResourcesMgr.Forget();
        ResourcePathMgr.Forget();
    }

    [Fact]
    public void A_replaced_file_counts_as_changed_even_with_the_same_length_and_date()
    {
        foreach (var text in (string[])["old", "new"])
        {
            var file = In(text + "/assets/texts/a.txt");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, text);
            File.SetLastWriteTimeUtc(file, DateTime.UnixEpoch);
        }
        // The stamps of a revision differ if one of its files has changed.
        var old = new Revision(SourceTree.Read([In("old")])).Stamps;
        // If two folders contain a file with the same path, the one in the later folder is used.
        Assert.NotEqual(old, new Revision(SourceTree.Read([In("old"), In("new")])).Stamps);
        // The same folder with another path does not count as changed.
        Assert.Equal(old, new Revision(SourceTree.Read([Path.GetRelativePath(".", In("old"))])).Stamps);
    }

    [Fact]
    public void A_changed_source_is_built_again_even_if_its_date_is_the_same()
    {
        Assert.Equal([], BuildWith("assets/texts/a.txt", "short")!);
        Assert.NotNull(BuildWith("assets/texts/a.txt", "somewhat longer"));
    }

    [Theory]
    [InlineData("tables/Csv/.~lock.Kinds.csv#")]
    [InlineData("tables/Csv/.#Kinds.csv")]
    [InlineData("assets/ui/Signs.atlas/Star.svg~")]
    public void Lock_files_and_backups_of_editors_are_ignored(string file) => Assert.Equal([], BuildWith(file, "somebody")!);

    [Fact]
    public void An_island_without_room_for_villages_has_none()
    {
        // The plan asks for five villages. The only land is a disc at (0, 0) with the radius 10, where every place is too close to the
        // coast.
        const string Island = """{ "width": 60, "height": 40, "tile": 20, "villages": 5, "land": [[0, 0, 10]] }""";
        Assert.Equal([], BuildWith("assets/maps/a.island", $$"""{ "island": {{Island}}, "things": {}, "map": {} }""")!);
    }

    /// <summary>The file "notes.txt" is in a folder for pictures, but is none. The sources with the text "{" are incomplete JSON.</summary>
    [Theory]
    [InlineData("assets/maps/a.island", IslandWithEmptyPath)]
    [InlineData("assets/trelm/hotfixresources/instancedunits/a.model", "{")]
    [InlineData("assets/texts/a.txt.options", "{")]
    [InlineData("assets/ui/Signs.atlas/notes.txt", "no picture")]
    [InlineData("configuration.json", "{")]
    public void An_error_in_a_source_names_its_file(string source, string text)
    {
        // Create the source "a.txt" without an error. One of the tested files contains its options, which are read only if "a.txt" exists.
        BuildWith("assets/texts/a.txt", "whole");
        var error = Assert.ThrowsAny<Exception>(() => BuildWith(source, text));
        // Bundles are written in parallel, so an error in a bundle arrives inside an AggregateException.
        if (error is AggregateException several) error = several.InnerException!;
        // BuildWith() writes the sources to the folder "small".
        Assert.Contains(In("small/" + source), Assert.IsType<InvalidDataException>(error).Message);
    }

    /// <summary>
    /// Builds a sample that contains only the given source file, whose date is always the same. Returns the faults of the content, or null
    /// if nothing has changed since the last build.
    /// </summary>
    List<string>? BuildWith(string source, string text)
    {
        GameLayers.Define();
        // The lines of a table are its description, which is empty here, the name, the use and the type of each column, and then the rows.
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
    public void Content_that_is_built_later_has_a_higher_version()
    {
        var time = new DateTime(2026, 5, 1, 12, 0, 0);
        Assert.True(ContentBuilder.VersionAt(time.AddSeconds(2)) > ContentBuilder.VersionAt(time));
    }

    /// <summary>Returns the colour of one pixel of the emblem, which is different after the patch.</summary>
    static Color GetEmblemColour() => ResourcesMgr.Instance.Load<Texture2D>(Emblem, autoRef: false)!.GetPixel(128, 30);

    [Theory]
    [InlineData("box")]
    [InlineData("tube")]
    [InlineData("ball")]
    public void The_triangles_and_normals_of_a_body_face_outwards(string kind)
    {
        var shape = Shape.Make(kind, size: new(2f, 3f, 4f), taper: new(0.5f, 0.8f), sides: 6);
        for (var i = 0; i < shape.Triangles.Count; i += 3)
        {
            // The origin is inside the body, so the corners of a triangle lie in the direction in which the triangle has to face.
            var a = shape.Positions[shape.Triangles[i]];
            var b = shape.Positions[shape.Triangles[i + 1]];
            var c = shape.Positions[shape.Triangles[i + 2]];
            var face = Vector3.Cross(b - a, c - a);
            Assert.True(Vector3.Dot(face, a + b + c) > 0f, $"Triangle {i / 3} faces inwards.");
            Assert.True(Vector3.Dot(face, shape.Normals[shape.Triangles[i]]) > 0f, $"The normals of triangle {i / 3} point inwards.");
        }
    }
}
