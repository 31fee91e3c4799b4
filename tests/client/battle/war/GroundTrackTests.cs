using Trelm.Battle;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Tests the tracks of figures on the ground. All tracks with the same material share one mesh.</summary>
public sealed class GroundTrackTests : BattleFixture
{
    /// <summary>Seconds until a section of a track begins to fade out, and seconds that this takes.</summary>
    const float LifeTime = 10f, FadeTime = 2f;

    readonly Material material = new(Shader.Find("Lit")) { Name = "tracks" };

    [Fact]
    public void Each_step_adds_a_section_and_a_jump_starts_a_new_track()
    {
        var track = new GroundTrailsManager.TrailInstance(material, default, Quaternion.Identity);
        for (var i = 1; i <= 9; i++) track.UpdatePosition(new(0f, 0f, i * 0.4f), Quaternion.Identity, isBreak: false);
        // The figure moves in steps of 0.4 metres. The track gets a new point whenever the figure is at least 1 metre away from the last
        // point, or from its start: at 1.2, 2.4 and 3.6 metres. These three points are connected by two sections.
        Assert.Equal(2, CountSections());

        // The figure jumps to 20 metres. This is more than a metre away, so there is a point at once, which begins a new track. Together
        // with the next point at 21 metres, it forms a section.
        track.UpdatePosition(new(0f, 0f, 20f), Quaternion.Identity, isBreak: false);
        track.UpdatePosition(new(0f, 0f, 21f), Quaternion.Identity, isBreak: false);
        Assert.Equal(3, CountSections());

        // The track is 1 metre wide. Its texture advances by 0.2 in each metre, and its points are 1.2 metres apart, which makes 0.24. Each
        // point has two vertices, so vertex 2 belongs to the second point.
        var textureStep = Tracks().Uv0.Span[2].X - Tracks().Uv0.Span[0].X;
        Assert.Equal((0.5f, 0.24f), (Tracks().Positions.Span[0].X, MathF.Round(textureStep, 3)));
        Assert.True(Tracks().Bounds is { Min.X: -0.5f, Max.X: 0.5f, Max.Z: 21f });

        Pass(FadeTime + 0.2f);
        // The shader needs the current time to calculate how far each point has faded.
        Assert.Equal(Clock.GameTime, material.GetFloat("_TimeParam"));
        // A track that ends begins to fade at once. The jump has ended the first track, so it is gone by now. The second track has not
        // ended, so its section begins to fade only after its LifeTime.
        Assert.Equal(1, CountSections());

        // Scripts can switch the tracks off. Then the object that shows them disappears.
        GroundTrailsManager.instance.SetActive(false);
        Assert.Null(Scenes.FindObject("TrailObject_tracks"));
        GroundTrailsManager.instance.SetActive(true);
    }

    [Fact]
    public void Ended_tracks_make_room_for_new_ones_even_if_they_were_very_short()
    {
        // However short a track is, it reserves a group of points in the mesh, and there are only 400 groups. So add more tracks than that.
        for (var i = 0; i < 500; i++)
        {
            var shortTrack = new GroundTrailsManager.TrailInstance(material, default, Quaternion.Identity);
            shortTrack.UpdatePosition(Vector3.UnitZ, Quaternion.Identity, isBreak: false);
            shortTrack.BreakTrails();
        }
        Pass(FadeTime + 0.2f);
        // A new track with three points has two sections.
        var track = new GroundTrailsManager.TrailInstance(material, default, Quaternion.Identity);
        for (var i = 1; i <= 3; i++) track.UpdatePosition(new(0f, 0f, i), Quaternion.Identity, isBreak: false);
        Assert.Equal(2, CountSections());
    }

    [Fact]
    public void Track_that_has_already_faded_out_does_not_appear_again_when_it_ends()
    {
        var track = new GroundTrailsManager.TrailInstance(material, default, Quaternion.Identity);
        for (var i = 1; i <= 3; i++) track.UpdatePosition(new(0f, 0f, i), Quaternion.Identity, isBreak: false);
        Pass(LifeTime + FadeTime + 1f);
        // A track fades by the age of its points. If BreakTrails changed their times to later ones, the track would become visible again.
        var latest = LatestTime();
        track.BreakTrails();
        Assert.Equal(latest, LatestTime());

        // A track that is still visible begins to fade out when it ends. For this purpose, its points get an earlier time, as if their life
        // time were just over.
        track.UpdatePosition(Vector3.Zero, Quaternion.Identity, isBreak: false);
        track.BreakTrails();
        Assert.Equal(Clock.GameTime - LifeTime, LatestTime());
    }

    [Fact]
    public void Sections_of_a_long_track_never_connect_its_end_with_its_beginning()
    {
        // The figure moves one metre per second. The oldest points fade out on the way, and their places in the mesh are used again.
        var track = new GroundTrailsManager.TrailInstance(material, default, Quaternion.Identity);
        for (var i = 1; i <= 30; i++)
        {
            track.UpdatePosition(new(0f, 0f, i), Quaternion.Identity, isBreak: false);
            Pass(1f);
        }
        // Each section consists of two triangles, which have 6 indices. The first index leads to the start of the section, and the third
        // one to its end.
        var indices = Tracks().GetIndices();
        for (var i = 0; i < indices.Length; i += 6)
        {
            var sectionStart = Tracks().Positions.Span[indices[i]].Z;
            var sectionEnd = Tracks().Positions.Span[indices[i + 2]].Z;
            Assert.InRange(sectionEnd - sectionStart, 0f, 1f);
        }
    }

    [Theory]
    [InlineData(Soldiers, "feet")]
    [InlineData(Tanks, "tracks")]
    public void Soldiers_and_vehicles_leave_different_tracks(uint kind, string materialName)
    {
        Material feet = new(Shader.Find("Lit")) { Name = "feet" };
        var resources = new GameObject("resources").Add<WorldResources>();
        resources.defaultBiomeBasedData = new() { humanoidFootPrintMat = feet, vehicleFootPrintMat = material };
        new GameObject("world").Add<World2D>(world => world.resources = resources);
        // A track appears when the figure moves.
        var army = AddArmy(Own, kind, count: 1);
        for (var x = 0f; x < 5f; x++)
        {
            Figures(army)[0].SetPosition(new(x, 0f, 0f));
            Pass(0.05f, army);
        }
        Assert.NotNull(Scenes.FindObject($"TrailObject_{materialName}"));
    }

    /// <summary>Returns the latest time in the mesh. The mesh stores the time of each point as its y coordinate.</summary>
    float LatestTime()
    {
        var latest = 0f;
        foreach (var point in Tracks().Positions.Span) latest = MathF.Max(latest, point.Y);
        return latest;
    }

    /// <summary>Returns the mesh with all tracks, after an update.</summary>
    Mesh Tracks()
    {
        GroundTrailsManager.instance.Update();
        return Scenes.FindObject($"TrailObject_{material.Name}")!.Get<MeshRenderer>()!.Mesh!;
    }

    /// <summary>
    /// Returns the number of sections in the mesh, without the unused ones. The corners of an unused section are all the same.
    /// </summary>
    int CountSections()
    {
        var indices = Tracks().GetIndices();
        var count = 0;
        for (var i = 0; i < indices.Length; i += 6)
            if (indices[i] != indices[i + 2]) count++;
        return count;
    }
}
