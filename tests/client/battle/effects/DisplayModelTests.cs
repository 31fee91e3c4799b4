using Trelm.Battle;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Tests;

public sealed class DisplayModelTests : RunTest
{
    [Fact]
    public void A_model_changes_at_its_groups_moment_and_looks_again_when_that_moves()
    {
        Clock.Stepped = true;
        TimeStampUtil.SetServerTimeStamp(1_700_000_000_000);
        GameObject before = new("before"), fade = new("fade"), after = new("after");
        var control = new GameObject("gate").Add<DisplayModelBasedOnTimeCtrl>(control =>
            (control.m_group, control.m_BeforeModel, control.m_FadeModel, control.m_AfterModel, control.m_fadeTime) = ("gate", before, fade, after, 0.8f));
        GameLoop.Step(0f);
        Assert.True(before.ActiveInHierarchy, "without a moment nothing changes");
        TimeStampUtil.SetTransModelUnixTime("gate", 1_700_000_002);
        var seen = "";
        for (var i = 0; i < 12; i++)
        {
            GameLoop.Step(0.3f);
            seen += before.ActiveInHierarchy ? 'b' : fade.ActiveInHierarchy ? 'f' : 'a';
        }
        Assert.Equal("bbbbbbfffaaa", seen);
        Assert.False(control.Enabled);
        TimeStampUtil.SetTransModelUnixTime("gate", 1_800_000_000);
        Assert.True(before.ActiveInHierarchy && !after.ActiveInHierarchy && control.Enabled);
    }

    [Fact]
    public void Things_look_as_large_from_any_distance()
    {
        new GameObject("camera", typeof(Camera), typeof(WidgetEvents));
        GameObject near = new("near"), behind = new("behind");
        (near.Transform.Position, behind.Transform.Position) = (new(0f, 0f, 50f), new(0f, 0f, -50f));
        new GameObject("control").Add<DistanceScale>(control => (control.originDistance, control.targets) = (100f, [near.Transform, behind.Transform]));
        GameLoop.Step();
        Assert.Equal((new Vector3(2f), false), (near.Transform.LocalScale, behind.ActiveSelf));
    }

    [Fact]
    public void Models_show_between_their_heights_ends_included()
    {
        var camera = new GameObject("camera").Add<Camera>(camera => camera.IsMain = true).Transform;
        GameObject low = new("low"), high = new("high");
        new GameObject("control").Add<DisplayModelLODCtrl>(control =>
            control.models = [new() { obj = low, displayRange = new(0f, 50f) }, new() { obj = high, displayRange = new(50f, 100f) }]);
        foreach (var (height, shown) in new[] { (10f, (true, false)), (50f, (true, true)), (70f, (false, true)), (101f, (false, false)) })
        {
            camera.Position = new(0f, height, 0f);
            GameLoop.Step();
            GameLoop.Step();
            Assert.Equal(shown, (low.ActiveInHierarchy, high.ActiveInHierarchy));
        }
    }
}
