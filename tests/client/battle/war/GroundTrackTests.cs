using Trelm.Battle;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Tracks share the places of one mesh for each material.</summary>
public sealed class GroundTrackTests : BattleFixture
{
    readonly Material material = new(Shader.Find("Lit")) { Name = "tracks" };

    [Fact]
    public void A_pair_is_laid_for_each_step_and_a_jump_begins_a_new_track()
    {
        var track = new GroundTrailsManager.TrailInstance(material, default, Quaternion.Identity);
        for (var i = 1; i <= 9; i++) track.UpdatePosition(new(0f, 0f, i * 0.4f), Quaternion.Identity, isBreak: false);
        Assert.Equal(2, Squares());     // pairs at 1.2, 2.4 and 3.6
        track.UpdatePosition(new(0f, 0f, 20f), Quaternion.Identity, isBreak: false);
        track.UpdatePosition(new(0f, 0f, 21f), Quaternion.Identity, isBreak: false);
        Assert.Equal(3, Squares());
        Assert.Equal((0.5f, 0.24f), (Tracks().Positions.Span[0].X, MathF.Round(Tracks().Uv0.Span[2].X - Tracks().Uv0.Span[0].X, 3)));
        Assert.True(Tracks().Bounds is { Min.X: -0.5f, Max.X: 0.5f, Max.Z: 21f });
        Pass(2.2f);
        Assert.Equal(Clock.GameTime, material.GetFloat("_TimeParam"));
        Assert.Equal(1, Squares());     // the broken one has faded
        GroundTrailsManager.instance.SetActive(false);
        Assert.Null(Scenes.FindObject("TrailObject_tracks"));
        GroundTrailsManager.instance.SetActive(true);
    }

    [Fact]
    public void Even_the_shortest_tracks_make_room_for_others()
    {
        for (var i = 0; i < 500; i++)
        {
            var glimpsed = new GroundTrailsManager.TrailInstance(material, default, Quaternion.Identity);
            glimpsed.UpdatePosition(Vector3.UnitZ, Quaternion.Identity, isBreak: false);
            glimpsed.BreakTrails();
        }
        Pass(2.2f);
        var track = new GroundTrailsManager.TrailInstance(material, default, Quaternion.Identity);
        for (var i = 1; i <= 3; i++) track.UpdatePosition(new(0f, 0f, i), Quaternion.Identity, isBreak: false);
        Assert.Equal(2, Squares());
    }

    [Fact]
    public void A_track_that_has_faded_is_not_seen_again_when_it_ends()
    {
        var track = new GroundTrailsManager.TrailInstance(material, default, Quaternion.Identity);
        for (var i = 1; i <= 3; i++) track.UpdatePosition(new(0f, 0f, i), Quaternion.Identity, isBreak: false);
        Pass(13f);
        var latest = LatestTime();
        track.BreakTrails();
        Assert.Equal(latest, LatestTime());
        // one that is fresh begins to fade
        track.UpdatePosition(Vector3.Zero, Quaternion.Identity, isBreak: false);
        track.BreakTrails();
        Assert.Equal(Clock.GameTime - 10f, LatestTime());
    }

    [Fact]
    public void A_long_track_never_reaches_back_to_its_beginning()
    {
        var track = new GroundTrailsManager.TrailInstance(material, default, Quaternion.Identity);
        for (var i = 1; i <= 30; i++)
        {
            track.UpdatePosition(new(0f, 0f, i), Quaternion.Identity, isBreak: false);
            Pass(1f);
        }
        var indices = Tracks().GetIndices();
        for (var i = 0; i < indices.Length; i += 6) Assert.InRange(Tracks().Positions.Span[indices[i + 2]].Z - Tracks().Positions.Span[indices[i]].Z, 0f, 1f);
    }

    [Theory]
    [InlineData(Soldiers, "feet")]
    [InlineData(Tanks, "tracks")]
    public void Soldiers_leave_other_tracks_than_vehicles(uint kind, string picture)
    {
        Material feet = new(Shader.Find("Lit")) { Name = "feet" };
        new GameObject("world").Add<World2D>(world => world.resources = new GameObject("resources").Add<WorldResources>(made => made.defaultBiomeBasedData = new() { humanoidFootPrintMat = feet, vehicleFootPrintMat = material }));
        var army = AddArmy(Own, kind, 1, default);
        for (var way = 0f; way < 5f; way++)
        {
            Figures(army)[0].SetPosition(new(way, 0f, 0f));
            Pass(0.05f, army);
        }
        Assert.NotNull(Scenes.FindObject($"TrailObject_{picture}"));
    }

    float LatestTime()
    {
        var latest = 0f;
        foreach (var point in Tracks().Positions.Span) latest = MathF.Max(latest, point.Y);
        return latest;
    }

    Mesh Tracks()
    {
        GroundTrailsManager.instance.Update();
        return Scenes.FindObject($"TrailObject_{material.Name}")!.Get<MeshRenderer>()!.Mesh!;
    }

    int Squares()
    {
        var indices = Tracks().GetIndices();
        var count = 0;
        for (var i = 0; i < indices.Length; i += 6)
            if (indices[i] != indices[i + 2]) count++;
        return count;
    }
}
