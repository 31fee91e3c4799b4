using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>What stands on the global map and in the campaign.</summary>
public sealed class GlobalMapSignsTests : RunTest
{
    public GlobalMapSignsTests() => Clock.Stepped = true;

    [Fact]
    public void Names_of_cities_follow_the_height_of_the_camera()
    {
        var eye = new GameObject("eye").Add<Camera>();
        var city = new GameObject("city");
        var name = city.Add<WorldMapCityLabelScale>();
        name.alphaWidget = city.Add<Widget>();
        (name.curveCityScale, name.curveCityAlpha) = ([new(), Curve.Straight((0f, 0f), (1000f, 10f))], [new(), Curve.Straight((0f, 1f), (1000f, 0f))]);
        eye.Transform.SetPlace(new(0f, 300f, 0f), Rotation.Euler(60f, 0f, 0f));
        name.SetParam(eye, 2);
        Assert.Equal((3f, 0.7f, eye.Transform.Rotation), (city.Transform.LocalScale.X, name.alphaWidget.alpha, city.Transform.Rotation));

        eye.Transform.Position = new(0f, 500f, 0f);
        GameLoop.Step(0.1f);
        Assert.Equal((5f, 0.5f), (city.Transform.LocalScale.X, name.alphaWidget.alpha));
        name.SetForceEnabled(true);
        Assert.Equal(1f, name.alphaWidget.alpha);
        // a size that scripts give it holds until the camera moves on
        eye.Transform.Position = new(0f, 600f, 0f);
        name.SetScale(2f);
        GameLoop.Step(0.1f);
        Assert.Equal(2f, city.Transform.LocalScale.X);
    }

    [Fact]
    public void Landmarks_grow_bow_and_blink()
    {
        new GameObject("zoom").Add<CameraZoomConfig>(zoom => (zoom.worldMapLandmarkScale, zoom.worldMapLandmarkRot) = ([new(), Curve.Straight((0f, 1f), (100f, 3f))], [new(), Curve.Constant(40f)]));
        GameLoop.Step(0.1f);
        var mark = new GameObject("landmark").Add<WorldMapLandmarkScale>();
        (mark.TransRot, mark.RendererLandmark) = (new GameObject("tower").Transform, mark.Object.Add<MeshRenderer>());
        var eye = new GameObject("eye").Add<Camera>();
        mark.SetParam(eye, 2);
        Assert.Equal(1f, mark.Transform.LocalScale.X);
        mark.SetBlink(true);
        eye.Transform.Position = new(0f, 100f, 0f);
        GameLoop.Step(0.1f);
        Assert.Equal((3f, 40f, 1f), (mark.Transform.LocalScale.X, MathF.Round(mark.TransRot.Euler.Z), BlockOf(mark.RendererLandmark).GetFloat(MapShader.IsBlink)));
    }

    [Fact]
    public void Cells_lie_over_the_next_ones()
    {
        var grid = new GameObject("grid").Add<GridLayout>();
        var cells = Enumerable.Range(0, 3).Select(_ => Below(grid).Add<Widget>()).ToArray();
        grid.Object.Add<GridAutoSortDepth>();
        GameLoop.Step(0.1f);
        Assert.Equal([3, 2, 1], cells.Select(static cell => cell.depth));
        Below(grid).Add<Widget>();
        grid.Reposition();
        Assert.Equal([4, 3, 2], cells.Select(static cell => cell.depth));
    }

    [Fact]
    public void Buildings_are_tinted_and_marked()
    {
        var house = new GameObject("house").Add<MapObjRenderCtrl>();
        var walls = house.Object.Add<MeshRenderer>();
        house.m_HighlightRenders = [walls];
        house.SetTintColor(Color.Red);
        Assert.Equal((Color.Red, 0f), Look());
        house.SetHighlight(true);
        Assert.Equal((Color.Red, 1f), Look());
        house.SetAttacked(true);
        Assert.Equal((Color.Red, 2f), Look());

        (Color, float) Look() => (BlockOf(walls).GetColor(MapShader.TintColor), BlockOf(walls).GetFloat(MapShader.StatusParam));
    }

    [Fact]
    public void Lines_and_units_of_a_campaign_take_their_own_colours()
    {
        var area = new GameObject("area").Add<CampaignAreaComp>();
        area.Transform.Position = new(10f, 0f, 0f);
        area.MatAnimFieldPosX = 4f;
        var lines = Enumerable.Range(0, 2).Select(_ => Below(area).Add<CampaignLineComp>().Object.Add<MeshRenderer>()).ToArray();
        var house = new GameObject("house").Add<MeshRenderer>();
        area.areaUnitList = [area.Transform, area.Transform, area.Transform, house.Transform];
        GameLoop.Step(0.1f);
        Assert.Same(house, area.BuildingMesh);
        area.areaMesh = area.Object.Add<MeshRenderer>();
        area.SetAreaMeshPropertyBlock(Color.Blue, 2f);
        area.SetLinePropertyBlock(1, Color.Red);
        Assert.Equal((Color.Blue, 2f), (BlockOf(area.areaMesh).GetColor(MapShader.Color1), BlockOf(area.areaMesh).GetFloat(MapShader.VertexColPow)));
        Assert.Equal((default, Color.Red, Color.Red), (BlockOf(lines[0]).GetColor(MapShader.Color1), BlockOf(lines[1]).GetColor(MapShader.Color1), BlockOf(lines[1]).GetColor(MapShader.Color2)));
        // where a new colour begins to spread
        area.RefreshMatAnimProperty();
        Assert.Equal(-6f, BlockOf(lines[0]).GetFloat(MapShader.StartPosX));

        house.SharedMaterial = new(Shader.Find("Unlit/Transparent Colored"));
        area.Object.Add<CampaignUnitComp>(unit => unit.UnitMesh = house).SetColor(Color.Red);
        Assert.Equal(Color.Red, house.Material!.GetColor(MapShader.TintCol));
    }

    [Fact]
    public void The_truck_of_a_campaign_leaves_after_its_way()
    {
        var truck = new GameObject("truck").Add<Animation>(clips => clips.Clips = [new() { Name = "drive", Length = 1f }]);
        var area = new GameObject("area").Add<CampaignAreaComp>();
        area.truckAnim = truck;
        GameLoop.Step(0.1f);
        Assert.False(truck.Object.ActiveSelf);
        // it begins anew, and stays for all of its way
        area.PlaytruckAnim();
        GameLoop.Step(1f);
        area.PlaytruckAnim();
        GameLoop.Step(2.1f);
        Assert.True(truck.Object.ActiveSelf);
        GameLoop.Step(0.2f);
        GameLoop.Step(0.2f);
        Assert.False(truck.Object.ActiveSelf);
    }

    static GameObject Below(Component above)
    {
        GameObject child = new("child");
        child.Transform.SetParent(above.Transform);
        return child;
    }

    static PropertyBlock BlockOf(Renderer renderer)
    {
        PropertyBlock block = new();
        renderer.GetBlock(block);
        return block;
    }
}
