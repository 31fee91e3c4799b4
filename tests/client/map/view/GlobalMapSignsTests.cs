using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the labels and landmarks on the global map, and the objects on the campaign map.</summary>
public sealed class GlobalMapSignsTests : RunTest
{
    public GlobalMapSignsTests() => Clock.Stepped = true;

    [Fact]
    public void City_name_follows_the_height_of_the_camera()
    {
        var camera = new GameObject("camera").Add<Camera>();
        var city = new GameObject("city");
        var label = city.Add<WorldMapCityLabelScale>();
        label.alphaWidget = city.Add<Widget>();

        // Each list has one curve for each city level, from level 1 on. For cities of level 2, the scale is the height divided by 100, and
        // the opacity falls from 1 on the ground to 0 at a height of 1000.
        label.curveCityScale = [new(), Curve.Straight((0f, 0f), (1000f, 10f))];
        label.curveCityAlpha = [new(), Curve.Straight((0f, 1f), (1000f, 0f))];
        camera.Transform.SetPlace(new(0f, 300f, 0f), Rotation.Euler(60f, 0f, 0f));
        label.SetParam(camera, inCityLv: 2);
        Assert.Equal(3f, city.Transform.LocalScale.X);
        Assert.Equal(0.7f, label.alphaWidget.alpha);
        Assert.Equal(camera.Transform.Rotation, city.Transform.Rotation);

        camera.Transform.Position = new(0f, 500f, 0f);
        GameLoop.Step(0.1f);
        Assert.Equal(5f, city.Transform.LocalScale.X);
        Assert.Equal(0.5f, label.alphaWidget.alpha);

        // The name can be made opaque at any height.
        label.SetForceEnabled(true);
        Assert.Equal(1f, label.alphaWidget.alpha);

        // A scale that scripts set stays until the height of the camera changes. SetScale() stores the current height, so the next frame
        // finds no change.
        camera.Transform.Position = new(0f, 600f, 0f);
        label.SetScale(2f);
        GameLoop.Step(0.1f);
        Assert.Equal(2f, city.Transform.LocalScale.X);
    }

    [Fact]
    public void Landmark_grows_and_tilts_with_the_height_of_the_camera_and_can_blink()
    {
        // Each list has one curve for each city level, from level 1 on. For cities of level 2, the scale rises from 1 on the ground to 3 at
        // a height of 100, and the landmark is always tilted by 40 degrees.
        new GameObject("zoom").Add<CameraZoomConfig>(config =>
        {
            config.worldMapLandmarkScale = [new(), Curve.Straight((0f, 1f), (100f, 3f))];
            config.worldMapLandmarkRot = [new(), Curve.Constant(40f)];
        });
        GameLoop.Step(0.1f);
        var landmark = new GameObject("landmark").Add<WorldMapLandmarkScale>();
        landmark.TransRot = new GameObject("tower").Transform;
        landmark.RendererLandmark = landmark.Object.Add<MeshRenderer>();
        var camera = new GameObject("camera").Add<Camera>();
        landmark.SetParam(camera, inCityLv: 2);
        Assert.Equal(1f, landmark.Transform.LocalScale.X);

        // The shader value is 1 while the landmark blinks.
        landmark.SetBlink(true);
        camera.Transform.Position = new(0f, 100f, 0f);
        GameLoop.Step(0.1f);
        Assert.Equal(3f, landmark.Transform.LocalScale.X);
        Assert.Equal(40f, MathF.Round(landmark.TransRot.Euler.Z));
        Assert.Equal(1f, BlockOf(landmark.RendererLandmark).GetFloat(MapShader.IsBlink));
    }

    [Fact]
    public void Each_cell_of_a_grid_is_drawn_over_the_next_one()
    {
        // Widgets with a greater depth are drawn over the others.
        var grid = new GameObject("grid").Add<GridLayout>();
        var cells = Enumerable.Range(0, 3).Select(_ => CreateChild(grid).Add<Widget>()).ToArray();
        grid.Object.Add<GridAutoSortDepth>();
        GameLoop.Step(0.1f);
        Assert.Equal([3, 2, 1], cells.Select(static cell => cell.depth));

        // When the grid places a new cell, all cells are sorted again. The new cell is the last one and gets the depth 1.
        CreateChild(grid).Add<Widget>();
        grid.Reposition();
        Assert.Equal([4, 3, 2], cells.Select(static cell => cell.depth));
    }

    [Fact]
    public void Building_passes_its_tint_and_its_mark_to_the_shader()
    {
        // The mark is 0 for none, 1 for a selected building, and 2 for a building under attack.
        var building = new GameObject("building").Add<MapObjRenderCtrl>();
        var renderer = building.Object.Add<MeshRenderer>();
        building.m_HighlightRenders = [renderer];
        building.SetTintColor(Color.Red);
        Assert.Equal((Color.Red, 0f), TintAndMark());
        building.SetHighlight(true);
        Assert.Equal((Color.Red, 1f), TintAndMark());
        building.SetAttacked(true);
        Assert.Equal((Color.Red, 2f), TintAndMark());

        (Color, float) TintAndMark() =>
            (BlockOf(renderer).GetColor(MapShader.TintColor), BlockOf(renderer).GetFloat(MapShader.StatusParam));
    }

    [Fact]
    public void Area_lines_and_units_of_a_campaign_are_coloured_separately()
    {
        var area = new GameObject("area").Add<CampaignAreaComp>();
        area.Transform.Position = new(10f, 0f, 0f);
        area.MatAnimFieldPosX = 4f;
        var lines = Enumerable.Range(0, 2)
            .Select(_ => CreateChild(area).Add<CampaignLineComp>().Object.Add<MeshRenderer>())
            .ToArray();
        var building = new GameObject("building").Add<MeshRenderer>();

        // In an area with four places for units, the last place has the building.
        area.areaUnitList = [area.Transform, area.Transform, area.Transform, building.Transform];
        GameLoop.Step(0.1f);
        Assert.Same(building, area.BuildingMesh);

        // Colour the area blue and its second line red. The first line keeps its values.
        area.areaMesh = area.Object.Add<MeshRenderer>();
        area.SetAreaMeshPropertyBlock(Color.Blue, vertColPow: 2f);
        area.SetLinePropertyBlock(LineIndex: 1, Color.Red);
        Assert.Equal(Color.Blue, BlockOf(area.areaMesh).GetColor(MapShader.Color1));
        Assert.Equal(2f, BlockOf(area.areaMesh).GetFloat(MapShader.VertexColPow));
        Assert.Equal(default, BlockOf(lines[0]).GetColor(MapShader.Color1));
        Assert.Equal(Color.Red, BlockOf(lines[1]).GetColor(MapShader.Color1));
        Assert.Equal(Color.Red, BlockOf(lines[1]).GetColor(MapShader.Color2));

        // The lines also get the point from which a new colour spreads. Its x coordinate is MatAnimFieldPosX (4) minus the position of the
        // area (10).
        area.RefreshMatAnimProperty();
        Assert.Equal(4f - 10f, BlockOf(lines[0]).GetFloat(MapShader.StartPosX));

        // The token of a unit is coloured through its material.
        building.SharedMaterial = new(Shader.Find("Unlit/Transparent Colored"));
        area.Object.Add<CampaignUnitComp>(unit => unit.UnitMesh = building).SetColor(Color.Red);
        Assert.Equal(Color.Red, building.Material!.GetColor(MapShader.TintCol));
    }

    [Fact]
    public void Truck_of_a_campaign_area_is_hidden_after_its_animation()
    {
        var truck = new GameObject("truck").Add<Animation>(clips => clips.Clips = [new() { Name = "drive", Length = 1f }]);
        var area = new GameObject("area").Add<CampaignAreaComp>();
        area.truckAnim = truck;
        GameLoop.Step(0.1f);
        Assert.False(truck.Object.ActiveSelf);

        // The animation has a length of 1 second, but the truck plays it at half speed, so it takes 2 seconds. The truck is hidden 0.2
        // seconds later. The second call starts the animation again.
        area.PlaytruckAnim();
        GameLoop.Step(1f);
        area.PlaytruckAnim();
        GameLoop.Step(2.1f);
        Assert.True(truck.Object.ActiveSelf);

        // The truck is hidden in the first of these frames, 2.3 seconds after the second call. It stays hidden in the second one.
        GameLoop.Step(0.2f);
        GameLoop.Step(0.2f);
        Assert.False(truck.Object.ActiveSelf);
    }

    static GameObject CreateChild(Component parent)
    {
        var child = new GameObject("child");
        child.Transform.SetParent(parent.Transform);
        return child;
    }

    /// <summary>Returns the shader values of a renderer.</summary>
    static PropertyBlock BlockOf(Renderer renderer)
    {
        var block = new PropertyBlock();
        renderer.GetBlock(block);
        return block;
    }
}
