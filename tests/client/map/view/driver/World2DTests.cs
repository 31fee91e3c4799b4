using Trelm.Map;

namespace Trelm.Tests;

public sealed class World2DTests : ScriptedTest
{
    static Camera CreateCamera(float height, float pitch)
    {
        var camera = new GameObject("camera").Add<Camera>();
        camera.FieldOfView = 40f;
        camera.Near = 0.3f;
        camera.Far = 500f;
        camera.Transform.SetPlace(new(100f, height, 50f), Rotation.Euler(pitch, -90f, 0f));
        return camera;
    }

    [Fact]
    public void View_range_is_the_ground_that_the_camera_sees()
    {
        World2D.CalculateViewRange(CreateCamera(height: 60f, pitch: 90f), 60f, out var min, out var max);
        Assert.Equal(100f, (min.X + max.X) / 2f, 0.01f);
        Assert.Equal(60f * MathF.Tan(20f * Maths.DegToRad), max.X - 100f, 0.01f);

        // When the horizon is in view, the range ends at the greatest distance that the camera draws.
        World2D.CalculateViewRange(CreateCamera(height: 60f, pitch: 10f), 60f, out min, out max);
        Assert.InRange(min.X, -400f, -300f);
        Assert.InRange(max.X, -100f, 0f);
    }

    [Fact]
    public void Level_of_detail_depends_on_camera_height_tree_value_and_radius()
    {
        var world = new GameObject("world").Add<World2D>();
        Assert.Equal([0, 0, 1, 3, 4], new[] { 50f, 100f, 100.5f, 350f, 351f }.Select(world.GetLODLevel));
        Assert.Equal((0, 1), (world.GetTreeLODLevel(0.49f), world.GetTreeLODLevel(0.5f)));
        Assert.Equal((0, 4), (world.GetMountainLODLevel(15f), world.GetMountainLODLevel(40f)));
    }

    [Fact]
    public void Coastal_nodes_get_a_picture_and_a_rotation_by_their_neighbours()
    {
        Assert.Equal(134, BakeFrustumHmap.coastlineShapes.Count);
        Assert.Equal(63, BakeFrustumHmap.shallowShapes.Count);

        // The keys contain one digit for each neighbour.
        Assert.Equal([(16, 0), (16, 1), (8, -2), (8, 0)], new[] { 243, 81, 327, 333 }.Select(key => BakeFrustumHmap.coastlineShapes[key]));
        Assert.Equal([(9, 0), (18, 0), (1, 1)], new[] { 63, 32, 60 }.Select(key => BakeFrustumHmap.shallowShapes[key]));
    }

    [Theory]
    [InlineData(CityLineLayer.None, 0)]
    [InlineData(CityLineLayer.Layer11, 0)]
    [InlineData(CityLineLayer.Layer23, 3)]
    [InlineData(CityLineLayer.Layer44, 6)]
    [InlineData(CityLineLayer.Layer22 | CityLineLayer.Layer44, 0)]
    public void Material_of_a_city_line_depends_on_the_levels_of_both_cities(CityLineLayer layer, int material) =>
        Assert.Equal(material, World2D.GetGlobalMapCityLineMatIndex(layer));

    [Fact]
    public void Line_is_the_same_when_its_points_are_added_from_the_other_end()
    {
        MapLines appendedLine = new(), prependedLine = new();
        Vector2[] points = [new(0f, 0f), new(10f, 0f), new(10f, 20f)];
        foreach (var point in points) appendedLine.AddPoint(point, -1);
        foreach (var point in Enumerable.Reverse(points)) prependedLine.AddPoint(point, 0);
        Assert.Equal(appendedLine.positions, prependedLine.positions);
        Assert.Equal(appendedLine.dirs, prependedLine.dirs);
    }

    [Fact]
    public void Signs_in_the_world_are_visible_until_they_are_switched_off()
    {
        // There is no camera and no main loop in this test.
        var world = new GameObject("world").Add<World2D>();
        Assert.True(world.IsEnable3DUI());
        world.Enable3DUI(false);
        Assert.False(world.IsEnable3DUI());
    }

    [Fact]
    public void Map_events_are_not_sent_to_scripts_that_have_ended()
    {
        var world = new GameObject("world").Add<World2D>();
        Run("""
            eventCount = 0
            local function countEvent() eventCount = eventCount + 1 end
            World2D.OnMapUnloaded = World2D.OnMapUnloaded + countEvent
            """);
        world.UnloadMap(7);
        Assert.Equal(1, Run<int>("return eventCount"));

        // Calling a function of the closed scripts would fail.
        admin.luaMgr.Close();
        world.UnloadMap(7);
    }
}
