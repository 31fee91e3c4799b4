using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class ItemsCopyTests
{
    [Fact]
    public void A_list_can_change_during_loops_over_its_copy_even_if_they_are_nested()
    {
        List<string> units = ["a", "b", "c"], seen = [];
        foreach (var unit in units.Copied())
        {
            units.Remove("b");
            units.Add("new");
            foreach (var other in units.Copied()) units.Remove("new");
            if (units.Contains(unit)) seen.Add(unit);
        }
        // The unit "b" was removed before its turn. The unit "new" is not in the copy over which the outer loop runs.
        Assert.Equal(["a", "c"], seen);
    }

    [Fact]
    public void Loops_over_a_copy_allocate_no_memory()
    {
        var units = new Dictionary<int, string> { [1] = "a", [2] = "b" };
        long GetAllocatedBytes()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            foreach (var unit in units.Values.Copied())
                foreach (var other in units.Values.Copied()) GC.KeepAlive(other);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
        GetAllocatedBytes();        // The first loops create the pooled arrays.
        Assert.Equal(0, GetAllocatedBytes());
    }
}
