using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class ItemsCopyTests
{
    [Fact]
    public void A_list_may_change_under_its_loop_also_inside_another()
    {
        List<string> units = ["a", "b", "c"], seen = [];
        foreach (var unit in units.Copied())
        {
            units.Remove("b");
            units.Add("new");
            foreach (var other in units.Copied()) units.Remove("new");
            if (units.Contains(unit)) seen.Add(unit);
        }
        Assert.Equal(["a", "c"], seen);
    }

    [Fact]
    public void Walking_makes_no_garbage()
    {
        var units = new Dictionary<int, string> { [1] = "a", [2] = "b" };
        long Walk()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            foreach (var unit in units.Values.Copied())
                foreach (var other in units.Values.Copied()) GC.KeepAlive(other);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Walk();
        Assert.Equal(0, Walk());
    }
}
