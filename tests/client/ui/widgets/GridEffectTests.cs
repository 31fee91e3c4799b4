using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the entrance effects of grids, which show the children group by group.</summary>
public class GridEffectTests : DrawingTest
{
    [Fact]
    public void Children_appear_group_by_group_at_their_final_positions()
    {
        var template = GameObject.Template("rewards");
        var grid = template.Add<GridLayout>();
        grid.cellWidth = 100f;
        for (var i = 0; i < 5; i++)
        {
            var item = GameObject.Template("item");
            item.Transform.SetParent(template.Transform, keepWorld: false);
            if (i == 4) item.SetActive(false);
        }
        // Every 0.1 seconds, a group of three children appears.
        grid.mGridBaseEffect = template.Add<UIGridFadeInEffect>(effect => (effect.mFadeInIntervals, effect.mGroupCount) = (0.1f, 3));

        // Show the grid, and count its visible children in each frame.
        var shown = GameObject.Copy(template);
        shown.SetActive(true);
        var counts = new List<int>();
        for (var i = 0; i < 10; i++)
        {
            GameLoop.Step(0.05f);
            counts.Add(shown.Transform.Children.Count(child => child.Object.ActiveSelf));
        }

        // The first group has three children, and the second one only the fourth, because the fifth was inactive before.
        Assert.Equal([0, 3, 4], counts.Distinct());
        Assert.Equal([0f, 100f, 200f, 300f], shown.Transform.Children.Take(4).Select(child => child.LocalPosition.X));
    }

    [Fact]
    public void Child_that_was_inactive_before_the_effect_stays_inactive()
    {
        var row = new GameObject("row");
        for (var i = 0; i < 2; i++) new GameObject("item").Transform.SetParent(row.Transform);
        row.Transform.Child(0).Object.SetActive(false);

        // The children appear one by one, so the effect is over after 0.2 seconds.
        row.Add<UIGridFadeInEffect>(static effect => effect.mFadeInIntervals = 0.1f);
        for (var i = 0; i < 6; i++) GameLoop.Step(0.05f);
        Assert.Equal([false, true], row.Transform.Children.Select(static child => child.Object.ActiveSelf));
    }

    [Fact]
    public void Children_outside_the_screen_come_back_one_by_one_or_all_when_the_effect_stops()
    {
        var area = new GameObject("area").Add<ScrollArea>();
        var row = new GameObject("row");
        row.Transform.SetParent(area.Transform, keepWorld: false);
        for (var i = 0; i < 3; i++)
        {
            var item = new GameObject("item" + i);
            item.Transform.SetParent(row.Transform, keepWorld: false);
            item.Transform.LocalPosition = new(i * 10f, 0f, 0f);
            item.Add<UIGridAdvanceEffectTrigger>(trigger => trigger.mInitTriggerEvent.Add(() => item.Name += "!"));
        }
        var effect = row.Add<UIGridFadeInAdvanceEffect>(effect => effect.mFadeInIntervals = 0.1f);

        // The list cannot be scrolled during the effect.
        Assert.False(area.Enabled);

        // The first child is back and has started its animation. The two others are still outside the screen.
        GameLoop.Step(0.05f);
        Assert.Equal([0f, effect.mOutScreenPos.X, effect.mOutScreenPos.X], Places());
        Assert.Equal("item0!", row.Transform.Child(0).Name);

        effect.Enabled = false;
        Assert.Equal([0f, 10f, 20f], Places());
        Assert.True(area.Enabled);

        IEnumerable<float> Places() => row.Transform.Children.Select(child => child.LocalPosition.X);
    }
}
