using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

public class UIEventTests : DrawingTest
{
    readonly ScreenRoot root;
    readonly List<string> trace = [];

    public UIEventTests()
    {
        Clock.Stepped = true;
        AddCamera().Object.Add<WidgetEvents>();
        root = new GameObject("root").Add<ScreenRoot>();
        AddPanel("panel", 0);
    }

    WidgetPanel AddPanel(string name, int depth)
    {
        var panel = new GameObject(name).Add<WidgetPanel>();
        panel.Transform.SetParent(root.Transform, keepWorld: false);
        panel.depth = depth;
        return panel;
    }

    UIEventListener AddTarget(string name, int depth, Vector2 at, string panel = "panel")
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

    /// <summary>UI pixels from the middle become pixels of the picture.</summary>
    static Vector2 At(float x, float y) => new(Width / 2f + x * Height / 1920f, Height / 2f + y * Height / 1920f);

    static void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++) GameLoop.Step();
    }

    [Fact]
    public void The_topmost_widget_gets_the_click_unless_it_destroys_or_hides_itself()
    {
        var under = AddTarget("under", 5, default);
        var top = AddTarget("top", 1, default, AddPanel("front", 1).Name);
        top.onPress += (target, down) => { if (!down) EngineObject.DestroyNow(target); };
        Step();
        Finger.Drag(At(0f, 0f), At(0f, 0f));
        Assert.Equal(["top press True", "top press False"], trace);
        trace.Clear();
        Finger.Drag(At(0f, 0f), At(0f, 0f));
        Assert.Equal(["under press True", "under press False", "under click"], trace);

        // one that its own handler put back into a pool is not clicked any more
        trace.Clear();
        under.onPress += (target, down) => target.SetActive(down);
        Finger.Drag(At(0f, 0f), At(0f, 0f));
        Assert.Equal(["under press True", "under press False"], trace);
    }

    [Fact]
    public void A_double_click_that_closes_or_opens_a_panel_means_nothing_else()
    {
        var (behind, question) = (AddTarget("behind", 0, default), AddTarget("question", 0, default, AddPanel("front", 1).Name));
        question.onClick += static question => question.SetActive(false);
        behind.onClick += _ => question.Object.SetActive(true);
        Step();
        foreach (var name in (string[])["question", "behind"])
        {
            trace.Clear();
            Finger.Drag(At(0f, 0f), At(0f, 0f));
            Input.Feed(InputEvent.TouchDown(0, At(0f, 0f)));
            // to show the panel may take long
            GameLoop.Step(0.4f);
            // nor does the map hear of it, which looks at the fingers itself
            Assert.Equal(0, Input.TouchCount);
            Input.Feed(InputEvent.TouchUp(0, At(0f, 0f)));
            Step();
            Assert.Equal([$"{name} press True", $"{name} press False", $"{name} click"], trace);
        }
        // elsewhere it is another click, and a moment later one on purpose
        Finger.Drag(At(100f, 0f), At(100f, 0f));
        GameLoop.Step(0.3f);
        Finger.Drag(At(100f, 0f), At(100f, 0f));
        Assert.Equal(["question click", "behind click"], trace.Where(static heard => heard.EndsWith("click")).TakeLast(2));
    }

    [Fact]
    public void A_handler_that_fails_keeps_the_click_from_nobody()
    {
        var target = AddTarget("button", 0, default);
        target.onPress += (_, _) => throw new InvalidOperationException("broken");
        Step();
        Finger.Drag(At(0f, 0f), At(0f, 0f));
        Assert.Equal(["button press True", "button press False", "button click"], trace);
        Assert.Equal(2, Errors.Count);
        Errors.Clear();
    }

    [Fact]
    public void A_drag_is_no_click_and_drops_on_what_lies_below()
    {
        UIEventListener card = AddTarget("card", 1, new(-400f, 0f)), slot = AddTarget("slot", 1, new(400f, 0f));
        (card.onDragStart, card.onDragOut, card.onDragEnd) = (_ => trace.Add("starts"), _ => trace.Add("leaves"), _ => trace.Add("ends"));
        slot.onDragOver = _ => trace.Add("arrives");
        Step();
        Finger.Drag(At(-400f, 0f), At(400f, 0f));
        Assert.Equal(["card press True", "starts", "card drag 40", "leaves", "arrives", "card press False", "ends", "slot gets card"], trace);

        // a lost finger drops nothing, and the slot waits no longer
        trace.Clear();
        slot.onDragOut = _ => trace.Add("is let go");
        Input.Feed(InputEvent.TouchDown(0, At(-400f, 0f)));
        Step();
        Input.Feed(InputEvent.TouchMove(0, At(400f, 0f)));
        Step();
        Input.Feed(InputEvent.TouchCancel(0));
        Step();
        Assert.Equal(["card press True", "starts", "card drag 40", "leaves", "arrives", "card press False", "ends", "is let go"], trace);

        // it begins after 16 pixels of the reference screen, which lies upright also in a wide window
        trace.Clear();
        Finger.Drag(At(-400f, 0f), At(-385f, 0f));
        Finger.Drag(At(-400f, 0f), At(-380f, 0f));
        Assert.Equal(["card press True", "card press False", "card click", "card press True", "starts", "card drag 1", "card press False", "ends"], trace);
    }

    [Fact]
    public void The_camera_in_front_is_asked_first_and_only_for_what_may_be_touched()
    {
        var front = WidgetEvents.mainCamera!;
        var back = AddCamera();
        (back.Depth, back.CullingMask) = (-1f, 1 << 5);
        back.Object.Add<WidgetEvents>();
        // whichever woke first
        foreach (var enabled in (bool[])[false, true]) front.Get<WidgetEvents>()!.Enabled = enabled;
        AddTarget("near", 0, default);
        AddTarget("far", 0, default, AddPanel("window", 1).Name).Object.Layer = 5;
        front.CullingMask = ~(1 << 5);
        Step();
        Finger.Drag(At(0f, 0f), At(0f, 0f));
        Assert.Equal("near click", trace[^1]);
        front.Get<WidgetEvents>()!.touchableLayers = 0;
        GameLoop.Step(0.4f);
        Finger.Drag(At(0f, 0f), At(0f, 0f));
        Assert.Equal("far click", trace[^1]);
    }

    [Fact]
    public void A_second_click_the_wheel_and_a_mouse_that_rests_are_told_and_a_lost_finger_clicks_nothing()
    {
        var list = AddTarget("list", 0, default);
        list.onDoubleClick = _ => trace.Add("twice");
        list.onScroll = (_, notches) => trace.Add("scroll " + notches);
        list.onTooltip = (_, shown) => trace.Add("tip " + shown);
        list.onHover = (_, over) => trace.Add("hover " + over);
        Step();
        for (var i = 0; i < 2; i++) Finger.Drag(At(0f, 0f), At(0f, 0f));
        Assert.Equal("twice", trace[^1]);

        trace.Clear();
        Input.Feed(InputEvent.Pointer(At(0f, 0f)));
        Input.Feed(InputEvent.Scroll(1f));
        for (var i = 0; i < 12; i++) GameLoop.Step(0.1f);
        Assert.Equal(["hover True", "scroll 1", "tip True"], trace);
        Input.Feed(InputEvent.Pointer(At(0f, 900f)));
        Step();
        Assert.Equal(["tip False", "hover False"], trace[^2..]);

        trace.Clear();
        Input.Feed(InputEvent.TouchDown(0, At(0f, 0f)));
        Step();
        Input.Feed(InputEvent.TouchCancel(0));
        Step();
        Assert.Equal(["list press True", "list press False"], trace);
    }

    [Fact]
    public void A_canvas_control_hears_each_click_once_and_in_order()
    {
        var area = new GameObject("switch").Add<UIEventReceiver>();
        area.Transform.SetParent(root.Transform, keepWorld: false);
        area.Size = new(400f);
        var toggle = area.Object.Add<CanvasToggle>();
        toggle.Changed.Add(() => trace.Add("on " + toggle.IsOn));
        UIEventListener.Get(area.Object).onClick = _ => trace.Add("told by name, too");
        var listener = area.Object.Add<EventTriggerListener>();
        listener.OnDown = data => trace.Add("down " + data.Target.Name);
        listener.OnUp = _ => trace.Add("up");
        listener.OnClick = data => trace.Add("click " + (data.Position == At(10f, 0f)));
        listener.OnGetSelect = _ => trace.Add("selected");
        listener.OnGetUpdateSelect = _ => listener.OnGetUpdateSelect = null;
        Step();
        Finger.Drag(At(10f, 0f), At(10f, 0f));
        Assert.Equal(["selected", "down switch", "up", "on True", "click True"], trace);
        Assert.Null(listener.OnGetUpdateSelect);

        trace.Clear();
        Finger.Drag(At(210f, 0f), At(210f, 0f));
        Assert.Empty(trace);
    }

    [Fact]
    public void Dragged_content_scrolls_within_its_region_and_springs_back()
    {
        var view = AddPanel("list", 2).Object.Add<ScrollArea>();
        view.panel.clipping = Clipping.SoftClip;
        view.panel.softEdge = Vector2.Zero;
        view.panel.ownRegion = new(0f, 0f, 400f, 800f);
        for (var i = 0; i < 4; i++)
        {
            var cell = AddTarget("cell" + i, 0, new(0f, 200f - i * 400f), "list");
            cell.Object.Add<ScrollHandle>();
        }
        Step();
        Finger.Drag(At(0f, 0f), At(0f, 400f));
        Assert.InRange(view.Transform.LocalPosition.Y, 399f, 700f);
        Assert.Equal(-view.Transform.LocalPosition.Y, view.panel.regionOffset.Y);
        // a tap holds it up for a moment
        Step(3);
        Finger.Drag(At(0f, 0f), At(0f, 0f));
        Step(90);
        Assert.Equal(800f, view.Transform.LocalPosition.Y, 0);
        // also when the screen was hidden before the finger let go
        view.MoveTo(new(0f, 900f, 0f));
        view.Object.SetActive(false);
        view.Object.SetActive(true);
        Step();
        Assert.Equal(800f, view.Transform.LocalPosition.Y);

        // a cell that was scrolled out of the region is out of reach
        trace.Clear();
        Finger.Drag(At(0f, 800f), At(0f, 800f));
        Assert.Empty(trace);

        // one that is used again elsewhere drags its new surroundings
        var other = AddPanel("other", 3).Object.Add<ScrollArea>();
        other.lockedIfFits = other.bringsBack = false;
        var moved = view.Transform.Find("cell1")!;
        moved.SetParent(other.Transform, keepWorld: false);
        MethodCalls.Notify(moved.Object, "OnPress", true);
        MethodCalls.Notify(moved.Object, "OnDrag", new Vector2(0f, Height / 2f));
        Assert.Equal((800f, 960f), (view.Transform.LocalPosition.Y, other.Transform.LocalPosition.Y));
    }

    [Fact]
    public void Content_follows_one_finger_and_comes_back_also_when_the_row_under_it_is_gone()
    {
        var view = AddPanel("list", 2).Object.Add<ScrollArea>();
        (view.panel.clipping, view.panel.softEdge, view.panel.ownRegion, view.lockedIfFits) = (Clipping.SoftClip, Vector2.Zero, new(0f, 0f, 400f, 400f), false);
        AddTarget("rest", 0, default, "list");
        var row = AddTarget("row", 1, default, "list").Object;
        row.Add<ScrollHandle>();
        Step();
        Input.Feed(InputEvent.TouchDown(0, At(0f, 0f)));
        Step();
        Input.Feed(InputEvent.TouchMove(0, At(0f, 100f)));
        Finger.Drag(At(20f, 120f), At(20f, 160f), id: 1);
        Assert.Equal(100f, view.Transform.LocalPosition.Y, 0);
        Input.Feed(InputEvent.TouchMove(0, At(0f, 180f)));
        Step();
        Assert.True(view.Transform.LocalPosition.Y > 110f);
        // who sends it elsewhere is heard meanwhile, as when rows come above those that are read
        view.StartSpring(new(0f, 300f, 0f), 1000f);
        Step();
        Input.Feed(InputEvent.TouchMove(0, At(0f, 200f)));
        Step();
        Assert.InRange(view.Transform.LocalPosition.Y, 301f, 320f);

        EngineObject.DestroyNow(row);
        Input.Feed(InputEvent.TouchUp(0, At(0f, 180f)));
        Step(90);
        Assert.Equal(0f, view.Transform.LocalPosition.Y, 0);
    }

    [Fact]
    public void A_grid_that_has_become_short_is_not_left_out_of_view()
    {
        var view = AddPanel("list", 2).Object.Add<ScrollArea>();
        (view.panel.clipping, view.panel.ownRegion) = (Clipping.SoftClip, new(0f, 0f, 400f, 800f));
        for (var i = 0; i < 10; i++) AddTarget("cell" + i, 0, default, "list");
        var grid = view.Object.Add<GridLayout>(static grid => (grid.cellsPerLine, grid.cellHeight) = (1, 400f));
        Step();
        view.MoveTo(new(0f, 1000f, 0f));
        // one that is emptied before it is filled anew, or that nobody sees, keeps its place
        Fill(0);
        Fill(10);
        FillHidden(10);
        Assert.Equal(1000f, view.Transform.LocalPosition.Y);
        FillHidden(1);
        Assert.Equal(0f, view.Transform.LocalPosition.Y);

        // in a view that has grown the last row ends where the view does
        Fill(10);
        view.MoveTo(new(0f, 3404f, 0f));
        view.panel.SetRect(0f, -200f, 400f, 1200f);
        Step();
        Assert.Equal(3004f, view.Transform.LocalPosition.Y, 0);

        view.MoveTo(new(0f, 1000f, 0f));
        (view.bringsBack, view.lockedIfFits) = (false, false);
        Fill(1);
        Assert.Equal(1000f, view.Transform.LocalPosition.Y);
        view.lockedIfFits = true;
        Fill(1);
        Assert.Equal(0f, view.Transform.LocalPosition.Y);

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
    [InlineData(ValueBar.FillDirection.LeftToRight, 3, 1f)]
    public void A_slider_follows_the_finger_and_is_empty_for_a_share_of_nothing(ValueBar.FillDirection direction, int steps, float value)
    {
        var bar = AddTarget("bar", 0, default).Object;
        var thumb = new GameObject("thumb").Transform;
        var slider = bar.Add<ValueSlider>(slider => (slider.fillWidget, slider.thumb, slider.fillDirection, slider.stepCount) = (bar.Get<Widget>(), thumb, direction, steps));
        var finished = 0;
        slider.onDragFinished = () => finished++;
        Step();
        Finger.Drag(At(-100f, 0f), At(110f, 0f));
        Assert.Equal(value, slider.value, 0.05f);
        Assert.Equal(1, finished);
        slider.value = float.NaN;
        Assert.Equal(0f, slider.value);
        Assert.True(float.IsFinite(thumb.Position.X));
    }

    [Fact]
    public void Bound_script_functions_are_let_go_newest_first()
    {
        var listener = AddTarget("button", 0, default);
        var gone = new List<int>();
        listener.BindDispose(gone.Add);
        listener.AddEventFuncRef(2, 10, isAdd: true);
        listener.AddEventFuncRef(5, 11, isAdd: true);
        listener.AddEventFuncRef(2, 12, isAdd: true);
        listener.AddEventFuncRef(2, 13, isAdd: false);
        Assert.Equal([12, 10], gone);
        EngineObject.DestroyNow(listener.Object);
        Assert.Equal([12, 10, 13, 11], gone);
    }
}
