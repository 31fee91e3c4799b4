using Trelm.Battle;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Objects that change with the time, the height of the camera or their distance from it.</summary>
public sealed class DisplayModelTests : RunTest
{
    [Fact]
    public void Model_changes_at_the_time_of_its_group_even_when_this_time_is_set_again()
    {
        // The server's time is given in milliseconds, and the time of the change in seconds.
        const int Now = 1_700_000_000;
        Clock.Stepped = true;
        TimeStampUtil.SetServerTimeStamp(Now * 1000L);
        GameObject before = new("before"), fade = new("fade"), after = new("after");
        var control = new GameObject("gate").Add<DisplayModelBasedOnTimeCtrl>(control =>
        {
            control.m_group = "gate";
            control.m_BeforeModel = before;
            control.m_FadeModel = fade;
            control.m_AfterModel = after;
            control.m_fadeTime = 0.8f;
        });
        GameLoop.Step(0f);
        Assert.True(before.ActiveInHierarchy, "The model changed although its group has no time.");

        // The change begins after 2 seconds and takes 0.8 seconds. A frame takes 0.3 seconds, so the change begins in the seventh frame.
        TimeStampUtil.SetTransModelUnixTime("gate", Now + 2);
        var visibleModels = "";     // The first letter of the visible model, for each frame.
        for (var i = 0; i < 12; i++)
        {
            GameLoop.Step(0.3f);
            if (before.ActiveInHierarchy) visibleModels += 'b';
            else visibleModels += fade.ActiveInHierarchy ? 'f' : 'a';
        }
        Assert.Equal("bbbbbbfffaaa", visibleModels);
        Assert.False(control.Enabled);

        // A new time in the future brings the first model back.
        TimeStampUtil.SetTransModelUnixTime("gate", Now + 1000);
        Assert.True(before.ActiveInHierarchy && !after.ActiveInHierarchy && control.Enabled);
    }

    [Fact]
    public void Scale_is_larger_near_the_camera_and_objects_behind_it_are_hidden()
    {
        new GameObject("camera", typeof(Camera), typeof(WidgetEvents));
        GameObject near = new("near"), behind = new("behind");
        near.Transform.Position = new(0f, 0f, 50f);
        behind.Transform.Position = new(0f, 0f, -50f);
        new GameObject("control").Add<DistanceScale>(control =>
        {
            control.originDistance = 100f;
            control.targets = [near.Transform, behind.Transform];
        });
        GameLoop.Step();
        // The near object is at half the distance at which its scale would be 1.
        Assert.Equal((new Vector3(100f / 50f), false), (near.Transform.LocalScale, behind.ActiveSelf));
    }

    [Fact]
    public void Models_are_visible_within_their_height_range_including_its_ends()
    {
        var camera = new GameObject("camera").Add<Camera>(camera => camera.IsMain = true).Transform;
        GameObject low = new("low"), high = new("high");
        new GameObject("control").Add<DisplayModelLODCtrl>(control =>
            control.models = [new() { obj = low, displayRange = new(0f, 50f) }, new() { obj = high, displayRange = new(50f, 100f) }]);
        AssertVisible(10f, isLowVisible: true, isHighVisible: false);
        AssertVisible(50f, isLowVisible: true, isHighVisible: true);
        AssertVisible(70f, isLowVisible: false, isHighVisible: true);
        AssertVisible(101f, isLowVisible: false, isHighVisible: false);

        void AssertVisible(float cameraHeight, bool isLowVisible, bool isHighVisible)
        {
            camera.Position = new(0f, cameraHeight, 0f);
            GameLoop.Step();
            Assert.Equal((isLowVisible, isHighVisible), (low.ActiveInHierarchy, high.ActiveInHierarchy));
        }
    }
}
