using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>
/// Tests touches, clicks and drags on widgets, and how content scrolls with them. Positions are in UI units, and the movements in drag
/// events in pixels. The screen is 96 pixels high and shows 1920 units, so a pixel is 20 units.
/// </summary>
public class UIEventTests : DrawingTest
{
    readonly ScreenRoot root;

    /// <summary>The events that the test widgets have received, in order.</summary>
    readonly List<string> trace = [];

    public UIEventTests()
    {
        // Let the real time pass only with the frames, so that the time between two clicks is known.
        Clock.Stepped = true;
        AddCamera().Object.Add<WidgetEvents>();
        root = new GameObject("root").Add<ScreenRoot>();
        AddPanel("panel", depth: 0);
    }

    WidgetPanel AddPanel(string name, int depth)
    {
        var panel = new GameObject(name).Add<WidgetPanel>();
        panel.Transform.SetParent(root.Transform, keepWorld: false);
        panel.depth = depth;
        return panel;
    }

    /// <summary>Adds a widget of 400 × 400 units that records its events.</summary>
    UIEventListener AddTarget(string name, int depth = 0, Vector2 at = default, string panel = "panel")
    {
        var widget = new GameObject(name).Add<Widget>();
        widget.Transform.SetParent(root.Transform.Find(panel)!, keepWorld: false);
        widget.Transform.LocalPosition = new(at, 0f);
        widget.SetSize(400, 400);
        widget.depth = depth;
        widget.AddCollider();
        var listener = UIEventListener.Get(widget.Object);
        listener.onClick = target => trace.Add(target.Name + " click");
        listener.onPress = (target, down) => trace.Add($"{target.Name} press {down}");
        listener.onDrag = (target, delta) => trace.Add($"{target.Name} drag {delta.X}");
        listener.onDrop = (target, dropped) => trace.Add($"{target.Name} gets {dropped.Name}");
        return listener;
    }

    /// <summary>Returns the screen position of a point that is given in UI units from the centre.</summary>
    static Vector2 At(float x, float y) => new(Width / 2f + x * Height / 1920f, Height / 2f + y * Height / 1920f);

    /// <summary>Taps a point that is given in UI units from the centre of the screen.</summary>
    static void Tap(float x = 0f, float y = 0f) => Finger.Drag(from: At(x, y), to: At(x, y));

    static void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++) GameLoop.Step();
    }

    [Fact]
    public void Topmost_widget_gets_the_click_unless_it_destroys_or_hides_itself()
    {
        // The panel of the second widget lies in front, so the depth of the first widget has no effect.
        var under = AddTarget("under", depth: 5);
        var top = AddTarget("top", depth: 1, panel: AddPanel("front", depth: 1).Name);
        // The topmost widget destroys itself when the finger leaves it, so it gets no click.
        top.onPress += (target, down) => { if (!down) EngineObject.DestroyNow(target); };
        Step();
        Tap();
        Assert.Equal(["top press True", "top press False"], trace);

        // The next tap reaches the widget behind it.
        trace.Clear();
        Tap();
        Assert.Equal(["under press True", "under press False", "under click"], trace);

        // A widget that hides itself when it is released, for example to return to a pool, gets no click.
        trace.Clear();
        under.onPress += (target, down) => target.SetActive(down);
        Tap();
        Assert.Equal(["under press True", "under press False"], trace);
    }

    [Fact]
    public void Second_half_of_a_double_click_does_not_click_what_the_first_has_revealed()
    {
        var behind = AddTarget("behind");
        var question = AddTarget("question", panel: AddPanel("front", depth: 1).Name);
        question.onClick += static question => question.SetActive(false);
        behind.onClick += _ => question.Object.SetActive(true);
        Step();

        // The first double click hides the question, which reveals the widget behind it. The second one shows the question again.
        // Each of them clicks only the widget that was in front before.
        foreach (var name in (string[])["question", "behind"])
        {
            trace.Clear();
            Tap();
            Input.Feed(InputEvent.TouchDown(0, At(0f, 0f)));
            // The second touch is ignored if it begins within a quarter of a second after the click. This frame takes longer, as it can
            // when a panel opens. But the touch may have begun at the start of the frame, so it has to be ignored.
            GameLoop.Step(0.4f);
            // An ignored touch is removed from the input. Otherwise, the map would react to it.
            Assert.Equal(0, Input.TouchCount);
            Input.Feed(InputEvent.TouchUp(0, At(0f, 0f)));
            Step();
            Assert.Equal([$"{name} press True", $"{name} press False", $"{name} click"], trace);
        }

        // Only a quick second touch at the same position is ignored. This tap is at another position, so it clicks the question and hides
        // it. The next tap comes more than a quarter of a second later, so it clicks the widget behind the question.
        Tap(100f, 0f);
        GameLoop.Step(0.3f);
        Tap(100f, 0f);
        Assert.Equal(["question click", "behind click"], trace.Where(static heard => heard.EndsWith("click")).TakeLast(2));
    }

    [Fact]
    public void Exception_in_one_handler_does_not_stop_the_following_events()
    {
        var target = AddTarget("button");
        target.onPress += (_, _) => throw new InvalidOperationException("broken");
        Step();
        Tap();
        Assert.Equal(["button press True", "button press False", "button click"], trace);
        // The handler has thrown once for each of the two press events.
        Assert.Equal(2, Errors.Count);
        Errors.Clear();
    }

    [Fact]
    public void Drag_is_no_click_and_drops_the_object_on_the_widget_under_the_finger()
    {
        var card = AddTarget("card", at: new(-400f, 0f));
        var slot = AddTarget("slot", at: new(400f, 0f));
        card.onDragStart = _ => trace.Add("starts");
        card.onDragOut = _ => trace.Add("leaves");
        card.onDragEnd = _ => trace.Add("ends");
        slot.onDragOver = _ => trace.Add("arrives");
        Step();

        // The finger moves by 800 units, which are 40 pixels.
        Finger.Drag(At(-400f, 0f), At(400f, 0f));
        Assert.Equal(
            ["card press True", "starts", "card drag 40", "leaves", "arrives", "card press False", "ends", "slot gets card"], trace);

        // A cancelled touch drops nothing, and the slot is notified that the drag has left it.
        trace.Clear();
        slot.onDragOut = _ => trace.Add("is let go");
        Input.Feed(InputEvent.TouchDown(0, At(-400f, 0f)));
        Step();
        Input.Feed(InputEvent.TouchMove(0, At(400f, 0f)));
        Step();
        Input.Feed(InputEvent.TouchCancel(0));
        Step();
        Assert.Equal(
            ["card press True", "starts", "card drag 40", "leaves", "arrives", "card press False", "ends", "is let go"], trace);

        // A drag begins after 16 units. So a movement by 15 units is a click, and one by 20 units (one pixel) is a drag.
        trace.Clear();
        Finger.Drag(At(-400f, 0f), At(-385f, 0f));
        Assert.Equal(["card press True", "card press False", "card click"], trace);
        trace.Clear();
        Finger.Drag(At(-400f, 0f), At(-380f, 0f));
        Assert.Equal(["card press True", "starts", "card drag 1", "card press False", "ends"], trace);
    }

    [Fact]
    public void Touch_goes_to_the_front_camera_first_and_only_to_its_touchable_layers()
    {
        // The back camera shows only this layer, and the front camera all others.
        const int backLayer = 5;
        var front = WidgetEvents.mainCamera!;
        var back = AddCamera();
        (back.Depth, back.CullingMask) = (-1f, 1 << backLayer);
        back.Object.Add<WidgetEvents>();
        // The order must not depend on which component was enabled first, so enable the front one again after the other.
        foreach (var enabled in (bool[])[false, true]) front.Get<WidgetEvents>()!.Enabled = enabled;
        // The panel of the widget "far" lies in front. But the camera that shows it lies behind, and this counts more.
        AddTarget("near");
        AddTarget("far", panel: AddPanel("window", depth: 1).Name).Object.Layer = backLayer;
        front.CullingMask = ~(1 << backLayer);
        Step();
        Tap();
        Assert.Equal("near click", trace[^1]);

        // Without touchable layers, the front camera lets touches through. Wait first, so that the second tap is no double click.
        front.Get<WidgetEvents>()!.touchableLayers = 0;
        GameLoop.Step(0.4f);
        Tap();
        Assert.Equal("far click", trace[^1]);
    }

    [Fact]
    public void Double_click_wheel_hover_and_tooltip_are_reported_and_a_cancelled_touch_is_no_click()
    {
        var list = AddTarget("list");
        list.onDoubleClick = _ => trace.Add("twice");
        list.onScroll = (_, notches) => trace.Add("scroll " + notches);
        list.onTooltip = (_, shown) => trace.Add("tip " + shown);
        list.onHover = (_, over) => trace.Add("hover " + over);
        Step();
        for (var i = 0; i < 2; i++) Tap();
        Assert.Equal("twice", trace[^1]);

        // The mouse rests on the widget for more than a second, after which the tooltip appears. Then it leaves the widget.
        trace.Clear();
        Input.Feed(InputEvent.Pointer(At(0f, 0f)));
        Input.Feed(InputEvent.Scroll(1f));
        for (var i = 0; i < 12; i++) GameLoop.Step(0.1f);
        Assert.Equal(["hover True", "scroll 1", "tip True"], trace);
        Input.Feed(InputEvent.Pointer(At(0f, 900f)));
        Step();
        Assert.Equal(["tip False", "hover False"], trace[^2..]);

        // The system cancels a touch, for example when the window loses the focus.
        trace.Clear();
        Input.Feed(InputEvent.TouchDown(0, At(0f, 0f)));
        Step();
        Input.Feed(InputEvent.TouchCancel(0));
        Step();
        Assert.Equal(["list press True", "list press False"], trace);
    }

    [Fact]
    public void Canvas_control_gets_each_event_once_and_not_also_by_method_name()
    {
        var area = new GameObject("switch").Add<UIEventReceiver>();
        area.Transform.SetParent(root.Transform, keepWorld: false);
        area.Size = new(400f);
        var toggle = area.Object.Add<CanvasToggle>();
        toggle.Changed.Add(() => trace.Add("on " + toggle.IsOn));
        // The client calls this listener by the name of its method OnClick. It does so only if no component of the object implements
        // IPointerTarget. The toggle does, so the text must not appear in the trace.
        UIEventListener.Get(area.Object).onClick = _ => trace.Add("also called by name");
        var listener = area.Object.Add<EventTriggerListener>();
        listener.OnDown = data => trace.Add("down " + data.Target.Name);
        listener.OnUp = _ => trace.Add("up");
        listener.OnClick = data => trace.Add("click at the right position: " + (data.Position == At(10f, 0f)));
        listener.OnGetSelect = _ => trace.Add("selected");
        // This event occurs in every frame while the control is selected, which would fill the trace. So the handler only removes itself,
        // which shows that it was called.
        listener.OnGetUpdateSelect = _ => listener.OnGetUpdateSelect = null;
        Step();
        Tap(10f, 0f);
        Assert.Equal(["selected", "down switch", "up", "on True", "click at the right position: True"], trace);
        Assert.Null(listener.OnGetUpdateSelect);

        // The control reaches only 200 units to the right.
        trace.Clear();
        Tap(210f, 0f);
        Assert.Empty(trace);
    }

    [Fact]
    public void Dragged_content_scrolls_and_springs_back_from_beyond_its_end()
    {
        var view = AddPanel("list", depth: 2).Object.Add<ScrollArea>();
        view.panel.clipping = Clipping.SoftClip;
        view.panel.softEdge = Vector2.Zero;
        view.panel.ownRegion = new(0f, 0f, 400f, 800f);
        for (var i = 0; i < 4; i++)
        {
            var cell = AddTarget("cell" + i, at: new(0f, 200f - i * 400f), panel: "list");
            cell.Object.Add<ScrollHandle>();
        }
        Step();

        // The content is 1600 units high and the region 800, so the content can scroll by 800 units.
        // The content follows the finger by 400 units, and keeps moving when the finger has left.
        Finger.Drag(At(0f, 0f), At(0f, 400f));
        Assert.InRange(view.Transform.LocalPosition.Y, 399f, 700f);
        Assert.Equal(-view.Transform.LocalPosition.Y, view.panel.regionOffset.Y);

        // The content passes its end and moves back. A tap stops this movement only for a moment.
        Step(3);
        Tap();
        Step(90);
        Assert.Equal(800f, view.Transform.LocalPosition.Y, precision: 0);

        // The content also comes back when the list was hidden while it was beyond its end.
        view.MoveTo(new(0f, 900f, 0f));
        view.Object.SetActive(false);
        view.Object.SetActive(true);
        Step();
        Assert.Equal(800f, view.Transform.LocalPosition.Y);

        // A cell that was scrolled out of the region cannot be touched.
        trace.Clear();
        Tap(0f, 800f);
        Assert.Empty(trace);

        // A reused cell that was moved to another list scrolls that list. A drag over half of the screen's height is 960 units long.
        var other = AddPanel("other", depth: 3).Object.Add<ScrollArea>();
        other.locksWhileContentFits = other.correctsOvershoot = false;
        var moved = view.Transform.Find("cell1")!;
        moved.SetParent(other.Transform, keepWorld: false);
        MethodCalls.Notify(moved.Object, "OnPress", true);
        MethodCalls.Notify(moved.Object, "OnDrag", new Vector2(0f, Height / 2f));
        Assert.Equal((800f, 1920f / 2f), (view.Transform.LocalPosition.Y, other.Transform.LocalPosition.Y));
    }

    [Fact]
    public void Content_follows_one_finger_and_comes_back_even_if_the_touched_row_was_destroyed()
    {
        var view = AddPanel("list", depth: 2).Object.Add<ScrollArea>();
        view.panel.clipping = Clipping.SoftClip;
        view.panel.softEdge = Vector2.Zero;
        view.panel.ownRegion = new(0f, 0f, 400f, 400f);
        view.locksWhileContentFits = false;
        AddTarget("remaining row", panel: "list");
        // This row is touched, and destroyed during the touch.
        var row = AddTarget("row", depth: 1, panel: "list").Object;
        row.Add<ScrollHandle>();
        Step();

        // The first finger drags the row by 100 units.
        Input.Feed(InputEvent.TouchDown(0, At(0f, 0f)));
        Step();
        Input.Feed(InputEvent.TouchMove(0, At(0f, 100f)));
        // A second finger does not move the content, because the first one is dragging it.
        Finger.Drag(At(20f, 120f), At(20f, 160f), id: 1);
        Assert.Equal(100f, view.Transform.LocalPosition.Y, precision: 0);

        // The first finger moves on. The content is beyond its end now, so it follows only by a part of the 80 units.
        Input.Feed(InputEvent.TouchMove(0, At(0f, 180f)));
        Step();
        Assert.True(view.Transform.LocalPosition.Y > 110f);

        // Other code can move the content during the drag, for example when new rows appear above the visible ones. This spring is so
        // strong that the content arrives in the next frame.
        const float newPosition = 300f;
        view.StartSpring(new(0f, newPosition, 0f), strength: 1000f);
        Step();
        // The finger moves on by 20 units, and drags the content on from its new position. Content that is beyond its end follows the
        // finger only by a part of the distance.
        Input.Feed(InputEvent.TouchMove(0, At(0f, 180f + 20f)));
        Step();
        Assert.InRange(view.Transform.LocalPosition.Y, newPosition + 1f, newPosition + 20f);

        // The touched row no longer exists when the finger leaves, so nothing reports the end of the touch to the list.
        EngineObject.DestroyNow(row);
        Input.Feed(InputEvent.TouchUp(0, At(0f, 180f)));
        Step(90);
        Assert.Equal(0f, view.Transform.LocalPosition.Y, precision: 0);
    }

    [Fact]
    public void List_that_has_become_shorter_moves_back_into_view()
    {
        var view = AddPanel("list", depth: 2).Object.Add<ScrollArea>();
        (view.panel.clipping, view.panel.ownRegion) = (Clipping.SoftClip, new(0f, 0f, 400f, 800f));
        for (var i = 0; i < 10; i++) AddTarget("cell" + i, panel: "list");
        var grid = view.Object.Add<GridLayout>(static grid => (grid.cellsPerLine, grid.cellHeight) = (1, 400f));
        Step();
        view.MoveTo(new(0f, 1000f, 0f));

        // A list keeps its scroll position when it is emptied and filled again, and when it is hidden and filled with as many rows.
        Fill(0);
        Fill(10);
        FillHidden(10);
        Assert.Equal(1000f, view.Transform.LocalPosition.Y);
        FillHidden(1);
        Assert.Equal(0f, view.Transform.LocalPosition.Y);

        // When the region becomes larger, the last row moves to the end of the region. The lower end of the region is first 400 units below
        // the centre, and then 800. The last row stops above the soft edge.
        const float softEdge = 4f;
        // The centre of the first row is at 0, so half of this row lies above.
        const float contentEnd = 10 * 400f - 400f / 2f;
        Fill(10);
        view.MoveTo(new(0f, contentEnd - (400f - softEdge), 0f));
        view.panel.SetRect(0f, -200f, 400f, 1200f);
        Step();
        Assert.Equal(contentEnd - (800f - softEdge), view.Transform.LocalPosition.Y, precision: 0);

        // Content that may be dragged anywhere stays where it is, but locked content moves to its beginning.
        view.MoveTo(new(0f, 1000f, 0f));
        (view.correctsOvershoot, view.locksWhileContentFits) = (false, false);
        Fill(1);
        Assert.Equal(1000f, view.Transform.LocalPosition.Y);
        view.locksWhileContentFits = true;
        Fill(1);
        Assert.Equal(0f, view.Transform.LocalPosition.Y);

        // Shows a number of rows while the list is hidden.
        void FillHidden(int count)
        {
            view.Object.SetActive(false);
            Fill(count);
            view.Object.SetActive(true);
            Step();
        }

        void Fill(int count)
        {
            for (var i = 0; i < 10; i++) view.Transform.Child(i).Object.SetActive(i < count);
            grid.Reposition();
        }
    }

    [Theory]
    [InlineData(ValueBar.FillDirection.LeftToRight, 0, 0.75f)]
    [InlineData(ValueBar.FillDirection.RightToLeft, 0, 0.25f)]
    [InlineData(ValueBar.FillDirection.TopToBottom, 0, 0.5f)]
    [InlineData(ValueBar.FillDirection.LeftToRight, 3, 1f)]         // The three steps are 0, 0.5 and 1.
    public void Slider_follows_the_finger_and_takes_an_invalid_value_as_zero(ValueBar.FillDirection direction, int steps, float value)
    {
        var bar = AddTarget("bar").Object;
        var thumb = new GameObject("thumb").Transform;
        var slider = bar.Add<ValueSlider>(slider =>
        {
            slider.fillWidget = bar.Get<Widget>();
            slider.thumb = thumb;
            slider.fillDirection = direction;
            slider.stepCount = steps;
        });
        var finished = 0;
        slider.onDragFinished = () => finished++;
        Step();

        // The bar reaches from -200 to 200, so the finger ends at about three quarters of its width, and at half of its height.
        Finger.Drag(At(-100f, 0f), At(110f, 0f));
        Assert.Equal(value, slider.value, 0.05f);
        Assert.Equal(1, finished);

        slider.value = float.NaN;
        Assert.Equal(0f, slider.value);
        Assert.True(float.IsFinite(thumb.Position.X));
    }

    [Fact]
    public void Bound_script_functions_are_released_newest_first()
    {
        var listener = AddTarget("button");
        var released = new List<int>();
        listener.BindDispose(released.Add);
        // The arguments are the kind of event and the id of the function. Function 13 replaces all earlier functions for event 2.
        listener.AddEventFuncRef(2, 10, isAdd: true);
        listener.AddEventFuncRef(5, 11, isAdd: true);
        listener.AddEventFuncRef(2, 12, isAdd: true);
        listener.AddEventFuncRef(2, 13, isAdd: false);
        Assert.Equal([12, 10], released);

        EngineObject.DestroyNow(listener.Object);
        Assert.Equal([12, 10, 13, 11], released);
    }
}
