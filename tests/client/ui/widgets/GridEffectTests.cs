using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

public class GridEffectTests : DrawingTest
{
    [Fact]
    public void Children_stand_at_their_places_and_appear_group_by_group()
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
        grid.mGridBaseEffect = template.Add<UIGridFadeInEffect>(effect => (effect.mFadeInIntervals, effect.mGroupCount) = (0.1f, 3));
        var shown = GameObject.Copy(template);
        shown.SetActive(true);
        var counts = new List<int>();
        for (var i = 0; i < 10; i++)
        {
            GameLoop.Step(0.05f);
            counts.Add(shown.Transform.Children.Count(child => child.Object.ActiveSelf));
        }
        Assert.Equal([0, 3, 4], counts.Distinct());
        Assert.Equal([0f, 100f, 200f, 300f], shown.Transform.Children.Take(4).Select(child => child.LocalPosition.X));
    }
}
