using Trelm.UI;

namespace Trelm.Tests;

/// <summary>A view of 400 by 400 on content of 2000 by 2000, touched without a screen.</summary>
public sealed class ScrollAreaTests : RunTest
{
    readonly ScrollArea area = new GameObject("list").Add<ScrollArea>();
    readonly List<string> told = [];

    public ScrollAreaTests()
    {
        area.panel.clipping = Clipping.SoftClip;
        (area.panel.softEdge, area.panel.ownRegion) = (Vector2.Zero, new(200f, -200f, 400f, 400f));
        var content = new GameObject("content").Add<Widget>(static widget => widget.pivot = PivotPoint.TopLeft);
        content.Transform.SetParent(area.Transform, keepWorld: false);
        content.Transform.LocalPosition = default;
        content.SetSize(2000, 2000);
        (area.onDragStarted, area.onDragFinished) = (() => told.Add("started"), () => told.Add("finished"));
        GameLoop.Step();
    }

    float At => area.Transform.LocalPosition.Y;

    static void Pass(float seconds)
    {
        for (; seconds > 0f; seconds -= 0.05f) GameLoop.Step(0.05f);
    }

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
    public void A_flick_goes_on_and_comes_to_rest_at_the_latest_at_the_end()
    {
        Flick(100f);
        Assert.Equal(100f, At, 0.01f);
        Assert.Equal(["started", "finished"], told);
        Pass(3f);
        var rest = At;
        Assert.InRange(rest, 120f, 400f);
        Pass(1f);
        Assert.Equal(rest, At);

        Flick(1000f);
        Pass(4f);
        Assert.Equal(1600f, At);

        // one that is hidden under the finger ends as well
        told.Clear();
        area.Press(true);
        area.Drag(new(0f, -50f));
        area.Object.SetActive(false);
        area.Press(false);
        Assert.Equal(["started", "finished"], told);
    }

    [Fact]
    public void What_is_pulled_beyond_its_end_drags_behind_and_comes_back_once_the_finger_lets_go()
    {
        area.MoveTo(new(0f, 1590f, 0f));
        area.Press(true);
        area.Drag(new(0f, 20f));
        area.Drag(new(0f, 100f));
        // long enough to take all speed out of it
        Pass(2f);
        Assert.Equal(1645f, At, 0.01f);
        area.Press(false);
        Pass(2f);
        Assert.Equal(1600f, At);
    }

    [Fact]
    public void A_finger_holds_up_what_is_on_its_way_and_ends_it_by_a_drag()
    {
        area.StartSpring(new(0f, 800f, 0f), 10f);
        GameLoop.Step(0.05f);
        var held = At;
        area.Press(true);
        Pass(0.5f);
        Assert.Equal(held, At);
        area.Press(false);
        Pass(2f);
        Assert.Equal(800f, At);

        area.StartSpring(default, 10f);
        GameLoop.Step(0.05f);
        area.Press(true);
        area.Drag(new(0f, 1f));
        held = At;
        Pass(2f);
        area.Press(false);
        Pass(2f);
        Assert.Equal(held, At);
    }

    [Fact]
    public void Who_is_quicker_than_the_entrance_of_the_rows_scrolls_once_it_is_over()
    {
        area.Enabled = false;
        area.Press(true);
        area.Drag(new(0f, 50f));
        Assert.Equal(0f, At);
        area.Enabled = true;
        area.Drag(new(0f, 50f));
        Assert.Equal(50f, At);
    }

    [Fact]
    public void The_wheel_over_a_cell_moves_a_list_along()
    {
        area.movement = ScrollArea.Movement.Horizontal;
        var cell = area.Transform.Child(0).Object;
        cell.Add<ScrollHandle>();
        MethodCalls.Notify(cell, "OnScroll", -1f);
        Assert.Equal(new(-220f, 0f, 0f), area.Transform.LocalPosition);
    }
}
