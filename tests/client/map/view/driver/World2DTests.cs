using Trelm.Map;

namespace Trelm.Tests;

public sealed class World2DTests : ScriptedTest
{
    /// <summary>Creates a camera that looks to the west. Its field of view is 40 degrees high, and it sees up to 500 units far.</summary>
    /// <param name="pitch">Angle in degrees by which the camera looks down.</param>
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
        // Straight down, the camera sees the same distance on both sides of its own position, which is x = 100. Its field of view is 40
        // degrees, which is 20 degrees on each side.
        const float Height = 60f, HalfFieldOfView = 20f;
        World2D.CalculateViewRange(CreateCamera(Height, pitch: 90f), Height, out var min, out var max);
        Assert.Equal(100f, (min.X + max.X) / 2f, 0.01f);
        Assert.Equal(Height * MathF.Tan(HalfFieldOfView * Maths.DegToRad), max.X - 100f, 0.01f);

        // When the horizon is in view, the range ends at the greatest distance that the camera draws. This is 500 units to the west of the
        // camera, or less in the corners of the picture.
        World2D.CalculateViewRange(CreateCamera(Height, pitch: 10f), Height, out min, out max);
        Assert.InRange(min.X, -400f, -300f);

        // The range begins where the lower edge of the picture meets the ground. This edge is 30 degrees below the horizon: 10 degrees of
        // pitch and half the field of view. So the range begins 60 / tan(30 degrees) = 104 units to the west of x = 100.
        Assert.InRange(max.X, -100f, 0f);
    }

    [Fact]
    public void Level_of_detail_depends_on_camera_height_tree_value_and_radius()
    {
        // By default, the levels end at the camera heights 100, 200, 300 and 350.
        var world = new GameObject("world").Add<World2D>();
        Assert.Equal([0, 0, 1, 3, 4], new[] { 50f, 100f, 100.5f, 350f, 351f }.Select(world.GetLODLevel));

        // Each tree has a random value. Trees with a value below 0.5 are only visible at the first level, which is 0.
        Assert.Equal((0, 1), (world.GetTreeLODLevel(0.49f), world.GetTreeLODLevel(0.5f)));

        // Other decorations with a radius up to 15 are also visible only at the first level. A radius of 40 is greater than the limits of
        // all four levels, so such a decoration is visible from any height.
        Assert.Equal((0, 4), (world.GetMountainLODLevel(15f), world.GetMountainLODLevel(40f)));
    }

    [Fact]
    public void Coastal_nodes_get_a_picture_and_a_rotation_by_their_neighbours()
    {
        // These are the numbers of neighbourhoods for which there are pictures. For the coast, 24 patterns have 6 rotations each, but 10 of
        // these are duplicates, because some patterns are symmetric. For shallow water, each of the 6 neighbours is coast or not, and at
        // least one has to be coast.
        Assert.Equal(24 * 6 - 10, BakeFrustumHmap.coastlineShapes.Count);
        Assert.Equal((1 << 6) - 1, BakeFrustumHmap.shallowShapes.Count);

        // A key has one digit for each of the six neighbours, clockwise from the north-east. For the coast, the digits have the base 3: 1
        // is land, 2 is shallow water, and 0 is anything else. So each neighbour with land adds one of these values to the key.
        const int West = 3, SouthWest = 3 * West, SouthEast = 3 * SouthWest, East = 3 * SouthEast, NorthEast = 3 * East;
        int[] coastKeys = [NorthEast, East, NorthEast + East + West, NorthEast + East + SouthWest];

        // Each result is the index of a picture, and how many times it is rotated clockwise by 60 degrees. Picture 8 is for land on four
        // sides in a row, from the north-east clockwise to the south-west. It is also used when one of the two sides between has no land.
        (int Picture, int Rotations)[] coastShapes =
        [
            (16, 0),
            (16, 1),        // Land in the east has the same picture as land in the north-east, rotated once.
            (8, -2),        // Rotated back twice, the picture has land from the west clockwise to the east. The north-west has none here.
            (8, 0),         // The south-east has no land here.
        ];
        Assert.Equal(coastShapes, coastKeys.Select(key => BakeFrustumHmap.coastlineShapes[key]));

        // For shallow water, the digits are binary: 1 is the coast. A node that is surrounded by coast has picture 9, one with coast only
        // in the north-east has picture 18, and one with coast on four sides has picture 1, rotated once.
        int[] shallowKeys = [0b111111, 0b100000, 0b111100];
        Assert.Equal([(9, 0), (18, 0), (1, 1)], shallowKeys.Select(key => BakeFrustumHmap.shallowShapes[key]));
    }

    [Theory]
    [InlineData(CityLineLayer.Layer11, 0)]
    [InlineData(CityLineLayer.Layer23, 3)]
    [InlineData(CityLineLayer.Layer44, 6)]
    [InlineData(CityLineLayer.None, 0)]
    [InlineData(CityLineLayer.Layer22 | CityLineLayer.Layer44, 0)]      // This is not a single pair of levels.
    public void Material_of_a_city_line_depends_on_the_levels_of_both_cities(CityLineLayer layer, int material) =>
        Assert.Equal(material, World2D.GetGlobalMapCityLineMatIndex(layer));

    [Fact]
    public void Line_is_the_same_when_its_points_are_added_from_the_other_end()
    {
        MapLines appendedLine = new(), prependedLine = new();
        Vector2[] points = [new(0f, 0f), new(10f, 0f), new(10f, 20f)];

        // The index -1 appends a point, and the index 0 inserts it at the start.
        foreach (var point in points) appendedLine.AddPoint(point, idx: -1);
        foreach (var point in Enumerable.Reverse(points)) prependedLine.AddPoint(point, idx: 0);
        Assert.Equal(appendedLine.positions, prependedLine.positions);
        Assert.Equal(appendedLine.dirs, prependedLine.dirs);
    }

    [Fact]
    public void Signs_in_the_world_are_visible_until_they_are_switched_off()
    {
        // The world has no camera yet, and must remember the setting without one.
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

        // The event is sent even if there is no map with this id.
        world.UnloadMap(7);
        Assert.Equal(1, Run<int>("return eventCount"));

        // Calling a function of the closed scripts would fail.
        admin.luaMgr.Close();
        world.UnloadMap(7);
    }
}
