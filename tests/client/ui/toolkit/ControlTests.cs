using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests buttons, toggles and bars without touches: the events are sent by method name.</summary>
public class ControlTests : DrawingTest
{
    readonly WidgetPanel panel = new GameObject("panel").Add<WidgetPanel>();

    /// <summary>Adds a component on a new object in the panel.</summary>
    T Add<T>(string name, Action<T>? setUp = null) where T : Component, new()
    {
        var target = new GameObject(name);
        target.Transform.SetParent(panel.Transform, keepWorld: false);
        return target.Add(setUp);
    }

    [Fact]
    public void Button_shows_its_state_with_its_picture_and_colour()
    {
        var atlas = new GameObject("atlas").Add<PictureAtlas>(static atlas =>
            atlas.entries = [new() { name = "up" }, new() { name = "down" }, new() { name = "off" }, new() { name = "other" }]);
        var picture = Add<AtlasPicture>("button", picture => (picture.atlas, picture.spriteName) = (atlas, "up"));
        var button = picture.Object.Add<PushButton>(button => (button.pressedPicture, button.disabledPicture) = ("down", "off"));

        // The button is disabled before its first frame, and enabled again.
        button.isEnabled = false;
        Assert.Equal(("off", button.disabledColor), (picture.spriteName, picture.color));
        button.isEnabled = true;
        Assert.Equal(("up", button.normal), (picture.spriteName, picture.color));

        // Other code replaces the picture while the button is pressed. The button keeps the new picture when it is released.
        MethodCalls.Notify(button.Object, "OnPress", true);
        Assert.Equal("down", picture.spriteName);
        picture.spriteName = "other";
        MethodCalls.Notify(button.Object, "OnPress", false);
        Assert.Equal("other", picture.spriteName);

        button.hover = Color.Red;
        MethodCalls.Notify(button.Object, "OnHover", true);
        Assert.Equal(Color.Red, picture.color);

        // A button that was hidden while the mouse was over it no longer counts as hovered when it is shown again. The event makes the
        // button choose its colour once more.
        button.Object.SetActive(false);
        button.Object.SetActive(true);
        MethodCalls.Notify(button.Object, "OnPress", false);
        Assert.Equal(button.normal, picture.color);
    }

    [Fact]
    public void Button_has_a_collider_as_large_as_its_picture_and_none_while_it_is_disabled()
    {
        var clicks = 0;
        var picture = Add<Widget>("button");
        picture.AddCollider();
        var button = picture.Object.Add<PushButton>(button => button.onClick.Add(() => clicks++));
        MethodCalls.Notify(button.Object, "OnClick");

        // The collider follows the size of the picture, and is disabled together with the button.
        picture.SetSize(300, 50);
        button.isEnabled = false;
        var collider = picture.Get<BoxCollider>()!;
        Assert.Equal((1, new Vector3(300f, 50f, 1f), false), (clicks, collider.Size, collider.Enabled));
    }

    [Fact]
    public void Bar_fills_or_cuts_its_widget_and_hides_it_at_zero()
    {
        // A picture of this type has a fill amount. Any other widget, such as the second one, is cut off instead.
        var filled = Add<AtlasPicture>("filled", static picture => picture.type = PictureFill.Filled);
        var cut = Add<Widget>("cut");
        foreach (var widget in (Widget[])[filled, cut])
        {
            var bar = widget.Object.Add<ValueBar>(bar =>
            {
                bar.fillWidget = widget;
                bar.fillDirection = ValueBar.FillDirection.TopToBottom;
            });
            bar.value = 0.25f;
        }

        // The bars are filled from the top, so both widgets show their upper quarter. A vertical picture would be filled from the bottom if
        // it were not inverted. The drawn part is left, bottom, right and top.
        Assert.Equal((0.25f, true, FillShape.Vertical), (filled.fillAmount, filled.invert, filled.fillDirection));
        Assert.Equal(new(0f, 0.75f, 1f, 1f), cut.drawnPart);

        cut.Get<ValueBar>()!.value = 0f;
        Assert.False(cut.Enabled);
    }

    [Theory]
    [InlineData(0f, -50f)]
    [InlineData(0.5f, 200f)]
    public void Thumb_stays_at_the_value_when_anchors_resize_the_bar(float value, float expectedX)
    {
        var (frame, fill, thumb) = (Add<Widget>("frame"), Add<Widget>("fill"), Add<Widget>("thumb"));
        fill.leftAnchor.Set(frame.Transform, relative: 0f, absolute: 0);
        fill.rightAnchor.Set(frame.Transform, relative: 1f, absolute: 0);
        Add<ValueBar>("bar", bar => (bar.fillWidget, bar.thumb) = (fill, thumb.Transform)).value = value;
        GameLoop.Step();

        // The bar is now 500 units wide with its centre at 200, so it reaches from -50 to 450.
        (frame.width, frame.Transform.LocalPosition) = (500, new(200f, 0f, 0f));
        // The anchors resize the bar at the end of the first frame, and the thumb follows in the second one.
        GameLoop.Step();
        GameLoop.Step();
        Assert.Equal(expectedX, thumb.Transform.LocalPosition.X);
    }

    [Fact]
    public void Bar_with_steps_reports_the_value_before_rounding()
    {
        var reported = 0f;
        var bar = Add<ValueBar>("bar", bar => (bar.stepCount, bar.onValueChange) = (3, value => reported = value));
        // With three steps, the bar can show 0, 0.5 and 1.
        bar.value = 0.4f;
        Assert.Equal((0.5f, 0.4f), (bar.value, reported));
    }

    [Fact]
    public void Only_one_toggle_of_a_group_is_on_even_if_some_are_hidden()
    {
        ToggleButton Toggle(string name, int group = 1) => Add<ToggleButton>(name, toggle =>
        {
            toggle.group = group;
            toggle.checkMark = Add<Widget>("mark");
        });
        // The group 0 stands for no group.
        ToggleButton first = Toggle("first"), second = Toggle("second"), alone = Toggle("alone", group: 0);
        // The toggles are off at first, so their check marks are invisible.
        Assert.Equal(0f, first.checkMark!.alpha);

        // Switching on the second toggle switches off the first one, although the first one is hidden at this time.
        first.value = alone.value = true;
        first.Object.SetActive(false);
        second.value = true;
        Assert.Equal((false, true, true), (first.value, second.value, alone.value));

        // A click switches off only the toggle without a group, because one toggle of a group has to stay on. Both clicks are reported.
        var clicks = 0;
        second.onClick = alone.onClick = () => clicks++;
        MethodCalls.Notify(second.Object, "OnClick");
        MethodCalls.Notify(alone.Object, "OnClick");
        Assert.Equal((true, false, 0f, 2), (second.value, alone.value, alone.checkMark!.alpha, clicks));
    }
}
