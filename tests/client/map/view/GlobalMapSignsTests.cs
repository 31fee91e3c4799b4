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
        (name.curveCityScale, name.curveCityAlpha) = ([Curve.Straight((0f, 0f), (1000f, 10f))], [Curve.Straight((0f, 1f), (1000f, 0f))]);
        eye.Transform.Position = new(0f, 300f, 0f);
        name.SetParam(eye, 1);
        Assert.Equal((3f, 0.7f), (city.Transform.LocalScale.X, name.alphaWidget.alpha));

        eye.Transform.Position = new(0f, 500f, 0f);
        GameLoop.Step(0.1f);
        Assert.Equal((5f, 0.5f), (city.Transform.LocalScale.X, name.alphaWidget.alpha));
        name.SetForceEnabled(true);
        Assert.Equal(1f, name.alphaWidget.alpha);
    }

    [Fact]
    public void The_truck_of_a_campaign_leaves_after_its_way()
    {
        var truck = new GameObject("truck").Add<Animation>(clips => clips.Clips = [new() { Name = "drive", Length = 1f }]);
        var area = new GameObject("area").Add<CampaignAreaComp>();
        area.truckAnim = truck;
        GameLoop.Step(0.1f);
        Assert.False(truck.Object.ActiveSelf);
        area.PlaytruckAnim();
        GameLoop.Step(2.1f);
        Assert.True(truck.Object.ActiveSelf);
        GameLoop.Step(0.2f);
        GameLoop.Step(0.2f);
        Assert.False(truck.Object.ActiveSelf);
    }
}
