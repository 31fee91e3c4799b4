using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class RandToolTests
{
    [Fact]
    public void Draws_stay_within_their_bounds_and_reach_them()
    {
        RandTool.Seed(1);
        var steps = new int[4];
        var caught = 0;
        float least = 9f, most = 0f;
        for (var i = 0; i < 20000; i++)
        {
            steps[RandTool.RandNext(4)]++;
            var value = RandTool.RandExpDistRangeFloat(1f, 4f);
            (least, most) = (MathF.Min(least, value), MathF.Max(most, value));
            Assert.InRange(RandTool.RandPreferenceFloat(2f, 5f, 2f), 2f, 5f);
            Assert.InRange(RandTool.RandRangeFloat(2f, 5f), 2f, 5f);
            if (RandTool.IsCatchProbability(0.2f)) caught++;
        }
        Assert.All(steps, count => Assert.InRange(count, 4500, 5500));
        Assert.InRange(least, 0.9999f, 1.01f);
        Assert.InRange(most, 3.95f, 4.0001f);
        Assert.InRange(caught, 3500, 4500);
        Assert.True(RandTool.IsCatchProbability(1f));
    }

    [Fact]
    public void A_seeded_run_can_be_repeated()
    {
        float[] Draw()
        {
            RandTool.Seed(7);
            return [.. Enumerable.Range(0, 20).Select(_ => RandTool.RandRangeFloat(0f, 1f))];
        }

        Assert.Equal(Draw(), Draw());
    }
}
