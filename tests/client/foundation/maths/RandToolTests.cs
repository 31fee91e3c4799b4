using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class RandToolTests
{
    [Fact]
    public void Random_numbers_stay_between_their_bounds_and_come_close_to_them()
    {
        RandTool.Seed(1);
        var countsPerNumber = new int[4];
        var trueCount = 0;
        float lowest = 9f, highest = 0f;
        for (var i = 0; i < 20000; i++)
        {
            countsPerNumber[RandTool.RandNext(4)]++;
            var value = RandTool.RandExpDistRangeFloat(1f, 4f);
            (lowest, highest) = (MathF.Min(lowest, value), MathF.Max(highest, value));
            Assert.InRange(RandTool.RandPreferenceFloat(2f, 5f, strength: 2f), 2f, 5f);
            Assert.InRange(RandTool.RandRangeFloat(2f, 5f), 2f, 5f);
            if (RandTool.IsCatchProbability(0.2f)) trueCount++;
        }
        // On average, each of the four numbers comes 20000 / 4 = 5000 times, and a probability of 0.2 is met 20000 * 0.2 = 4000 times.
        Assert.All(countsPerNumber, count => Assert.InRange(count, 4500, 5500));
        // The results of RandExpDistRangeFloat come close to both bounds, 1 and 4. Small rounding errors are allowed.
        Assert.InRange(lowest, 0.9999f, 1.01f);
        Assert.InRange(highest, 3.95f, 4.0001f);
        Assert.InRange(trueCount, 3500, 4500);
        Assert.True(RandTool.IsCatchProbability(1f));
    }

    [Fact]
    public void The_same_seed_gives_the_same_random_numbers()
    {
        float[] GetNumbers()
        {
            RandTool.Seed(7);
            return [.. Enumerable.Range(0, 20).Select(_ => RandTool.RandRangeFloat(0f, 1f))];
        }

        Assert.Equal(GetNumbers(), GetNumbers());
    }
}
