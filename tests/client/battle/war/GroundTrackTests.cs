using Trelm.Battle;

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
        Pass(2.2f);
        Assert.Equal(1, Squares());     // the broken one has faded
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
