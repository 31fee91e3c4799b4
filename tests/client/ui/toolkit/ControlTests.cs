using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

public class ControlTests : DrawingTest
{
    readonly WidgetPanel panel = new GameObject("panel").Add<WidgetPanel>();

    T Add<T>(string name, Action<T>? setUp = null) where T : Component, new()
    {
        var target = new GameObject(name);
        target.Transform.SetParent(panel.Transform, keepWorld: false);
        return target.Add(setUp);
    }

    [Fact]
    public void A_button_shows_its_state_whenever_it_changes()
    {
        var atlas = new GameObject("atlas").Add<PictureAtlas>(atlas => atlas.entries = [new() { name = "up" }, new() { name = "down" }, new() { name = "off" }, new() { name = "other" }]);
        var picture = Add<AtlasPicture>("button", picture => (picture.atlas, picture.spriteName) = (atlas, "up"));
        var button = picture.Object.Add<PushButton>(button => (button.pressedPicture, button.disabledPicture) = ("down", "off"));
        // before it was ever started
        button.isEnabled = false;
        Assert.Equal(("off", button.disabledColor), (picture.spriteName, picture.color));

        button.isEnabled = true;
        Assert.Equal(("up", button.normal), (picture.spriteName, picture.color));
        MethodCalls.Notify(button.Object, "OnPress", true);
        Assert.Equal("down", picture.spriteName);
        picture.spriteName = "other";
        MethodCalls.Notify(button.Object, "OnPress", false);
        Assert.Equal("other", picture.spriteName);
    }

    [Fact]
    public void A_bar_in_steps_tells_scripts_where_it_was_put()
    {
        var told = 0f;
        var bar = Add<ValueBar>("bar", bar => (bar.stepCount, bar.onValueChange) = (3, value => told = value));
        bar.value = 0.4f;
        Assert.Equal((0.5f, 0.4f), (bar.value, told));
    }

    [Fact]
    public void One_of_a_group_is_on_also_where_its_panel_hides_some()
    {
        ToggleButton Toggle(string name, int group = 1) => Add<ToggleButton>(name, toggle => toggle.group = group);
        ToggleButton first = Toggle("first"), second = Toggle("second"), alone = Toggle("alone", group: 0);
        first.value = alone.value = true;
        first.Object.SetActive(false);
        second.value = true;
        Assert.Equal((false, true, true), (first.value, second.value, alone.value));

        // a click ends only what is on by itself
        alone.checkMark = Add<Widget>("mark");
        MethodCalls.Notify(second.Object, "OnClick");
        MethodCalls.Notify(alone.Object, "OnClick");
        Assert.Equal((true, false, 0f), (second.value, alone.value, alone.checkMark.alpha));
    }
}
