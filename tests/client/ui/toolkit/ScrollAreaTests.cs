using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests scrolling with a region of 400 × 400 units and content of 2000 × 2000.</summary>
public sealed class ScrollAreaTests : RunTest
{
    const float RegionHeight = 400f, ContentHeight = 2000f;

    /// <summary>The greatest distance by which the content can be scrolled, so that its end lies at the end of the region.</summary>
    const float End = ContentHeight - RegionHeight;

    readonly ScrollArea area = new GameObject("list").Add<ScrollArea>();
    readonly List<string> events = [];

    /// <summary>Creates a region of 400 × 400 units, which shows the top left corner of content with 2000 × 2000 units.</summary>
    public ScrollAreaTests()
    {
        area.panel.clipping = Clipping.SoftClip;
        // The region is given by its centre and its size. So its top left corner is at (0, 0), like that of the content.
        (area.panel.softEdge, area.panel.ownRegion) = (Vector2.Zero, new(200f, -200f, 400f, RegionHeight));
        var content = new GameObject("content").Add<Widget>(static widget => widget.pivot = PivotPoint.TopLeft);
        content.Transform.SetParent(area.Transform, keepWorld: false);
        content.Transform.LocalPosition = default;
        content.SetSize(2000, (int)ContentHeight);
        area.onDragStarted = () => events.Add("started");
        area.onDragFinished = () => events.Add("finished");
        GameLoop.Step();
    }

    /// <summary>Distance by which the content is scrolled.</summary>
    float ScrolledBy => area.Transform.LocalPosition.Y;

    /// <summary>Lets time pass in short frames.</summary>
    static void Pass(float seconds)
    {
        for (; seconds > 0f; seconds -= 0.05f) GameLoop.Step(0.05f);
    }

    /// <summary>Drags the content by a distance within a fifth of a second, and then lets it go.</summary>
    void Flick(float distance)
    {
        area.Press(true);
        for (var i = 0; i < 4; i++)
        {
            area.Drag(new(0f, distance / 4f));
            GameLoop.Step(0.05f);
        }
        area.Press(false);
    }

    [Fact]
    public void Content_keeps_moving_after_a_flick_and_stops_at_its_end_at_the_latest()
    {
        Flick(100f);
        Assert.Equal(100f, ScrolledBy, 0.01f);
        Assert.Equal(["started", "finished"], events);

        // The content keeps moving for a while, and rests farther on than the finger has dragged it.
        Pass(3f);
        var restPosition = ScrolledBy;
        Assert.InRange(restPosition, 120f, 400f);
        Pass(1f);
        Assert.Equal(restPosition, ScrolledBy);

        // A fast flick would move the content beyond its end.
        Flick(1000f);
        Pass(4f);
        Assert.Equal(End, ScrolledBy);

        // A drag also ends when the list is hidden.
        events.Clear();
        area.Press(true);
        area.Drag(new(0f, -50f));
        area.Object.SetActive(false);
        area.Press(false);
        Assert.Equal(["started", "finished"], events);
    }

    [Fact]
    public void Content_beyond_its_end_follows_slowly_and_comes_back_when_the_finger_leaves()
    {
        area.MoveTo(new(0f, End - 10f, 0f));
        area.Press(true);
        // The first movement starts before the end, so the content follows it completely, to 10 units beyond the end.
        // The second movement starts there, so the content follows only 35 percent of it.
        area.Drag(new(0f, 20f));
        area.Drag(new(0f, 100f));
        // The finger rests until the content has lost its speed.
        Pass(2f);
        Assert.Equal(End + 10f + 100f * 0.35f, ScrolledBy, 0.01f);

        area.Press(false);
        Pass(2f);
        Assert.Equal(End, ScrolledBy);
    }

    [Fact]
    public void Touch_pauses_a_spring_movement_and_a_drag_ends_it()
    {
        // A finger holds the moving content for a moment. The content continues to its target when the finger leaves.
        area.StartSpring(new(0f, 800f, 0f), strength: 10f);
        GameLoop.Step(0.05f);
        var heldPosition = ScrolledBy;
        area.Press(true);
        Pass(0.5f);
        Assert.Equal(heldPosition, ScrolledBy);
        area.Press(false);
        Pass(2f);
        Assert.Equal(800f, ScrolledBy);

        // This time, the finger also drags the content. So the content stays where the finger leaves it.
        area.StartSpring(Vector3.Zero, strength: 10f);
        GameLoop.Step(0.05f);
        area.Press(true);
        area.Drag(new(0f, 1f));
        heldPosition = ScrolledBy;
        Pass(2f);
        area.Press(false);
        Pass(2f);
        Assert.Equal(heldPosition, ScrolledBy);
    }

    [Fact]
    public void Touch_that_began_while_scrolling_was_disabled_scrolls_once_it_is_enabled()
    {
        // An entrance effect of the rows disables scrolling while it runs.
        area.Enabled = false;
        area.Press(true);
        area.Drag(new(0f, 50f));
        Assert.Equal(0f, ScrolledBy);

        area.Enabled = true;
        area.Drag(new(0f, 50f));
        Assert.Equal(50f, ScrolledBy);
    }

    [Fact]
    public void Mouse_wheel_over_a_cell_scrolls_the_list()
    {
        area.movement = ScrollArea.Movement.Horizontal;
        var cell = area.Transform.Child(0).Object;
        cell.Add<ScrollHandle>();
        // Turning the mouse wheel by one notch scrolls the content by 220 units.
        MethodCalls.Notify(cell, "OnScroll", -1f);
        Assert.Equal(new(-220f, 0f, 0f), area.Transform.LocalPosition);
    }
}
