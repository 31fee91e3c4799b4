using Trelm.Map;

namespace Trelm.Tests;

public sealed class World2DTests : ScriptedTest
{
    static Camera AddCamera(float height, float pitch)
    {
        var camera = new GameObject("camera").Add<Camera>();
        (camera.FieldOfView, camera.Near, camera.Far) = (40f, 0.3f, 500f);
        camera.Transform.SetPlace(new(100f, height, 50f), Rotation.Euler(pitch, -90f, 0f));
        return camera;
    }

    [Fact]
    public void The_view_covers_the_ground_that_the_camera_sees()
    {
        World2D.CalculateViewRange(AddCamera(60f, 90f), 60f, out var min, out var max);
        Assert.Equal(100f, (min.X + max.X) / 2f, 0.01f);
        Assert.Equal(60f * MathF.Tan(20f * Maths.DegToRad), max.X - 100f, 0.01f);

        // with the horizon in view the ground ends as far away as the camera sees, and before it
        World2D.CalculateViewRange(AddCamera(60f, 10f), 60f, out min, out max);
        Assert.InRange(min.X, -400f, -300f);
        Assert.InRange(max.X, -100f, 0f);
    }

    [Fact]
    public void Decorations_thin_out_with_the_height()
    {
        var world = new GameObject("world").Add<World2D>();
        Assert.Equal([0, 0, 1, 3, 4], new[] { 50f, 100f, 100.5f, 350f, 351f }.Select(world.GetLODLevel));
        Assert.Equal((0, 1, 0, 4), (world.GetTreeLODLevel(0.49f), world.GetTreeLODLevel(0.5f), world.GetMountainLODLevel(15f), world.GetMountainLODLevel(40f)));
    }

    [Fact]
    public void Each_pattern_of_a_coast_has_a_picture_and_a_turn()
    {
        Assert.Equal((134, 63), (BakeFrustumHmap.coastlineShapes.Count, BakeFrustumHmap.shallowShapes.Count));
        Assert.Equal([(16, 0), (16, 1), (8, -2), (8, 0)], new[] { 243, 81, 327, 333 }.Select(key => BakeFrustumHmap.coastlineShapes[key]));
        Assert.Equal([(9, 0), (18, 0), (1, 1)], new[] { 63, 32, 60 }.Select(key => BakeFrustumHmap.shallowShapes[key]));
    }

    [Theory]
    [InlineData(CityLineLayer.None, 0)]
    [InlineData(CityLineLayer.Layer11, 0)]
    [InlineData(CityLineLayer.Layer23, 3)]
    [InlineData(CityLineLayer.Layer44, 6)]
    [InlineData(CityLineLayer.Layer22 | CityLineLayer.Layer44, 0)]
    public void The_levels_of_two_cities_choose_their_line(CityLineLayer layer, int material) => Assert.Equal(material, World2D.GetGlobalMapCityLineMatIndex(layer));

    [Fact]
    public void A_line_runs_the_same_way_from_whichever_end_it_was_drawn()
    {
        MapLines there = new(), back = new();
        Vector2[] points = [new(0f, 0f), new(10f, 0f), new(10f, 20f)];
        foreach (var point in points) there.AddPoint(point, -1);
        foreach (var point in Enumerable.Reverse(points)) back.AddPoint(point, 0);
        Assert.Equal(there.positions, back.positions);
        Assert.Equal(there.dirs, back.dirs);
    }

    [Fact]
    public void Signs_in_the_world_are_shown_without_the_main_loop_too()
    {
        var world = new GameObject("world").Add<World2D>();
        Assert.True(world.IsEnable3DUI());
        world.Enable3DUI(false);
        Assert.False(world.IsEnable3DUI());
    }

    [Fact]
    public void Scripts_that_have_ended_hear_of_no_map()
    {
        var world = new GameObject("world").Add<World2D>();
        Run("heard = 0 local function hear() heard = heard + 1 end World2D.OnMapUnloaded = World2D.OnMapUnloaded + hear");
        world.UnloadMap(7);
        Assert.Equal(1, Run<int>("return heard"));
        admin.luaMgr.Close();
        world.UnloadMap(7);
    }
}
