using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class AdvancedListTests
{
    sealed class Item(string name)
    {
        public int Index = -1;
        public override string ToString() => name;
    }

    /// <summary>A list that stores the index of each item in the field Index of the item.</summary>
    sealed class Items(int capacity = 0) : AdvancedList<Item>(capacity)
    {
        protected override void SetItemIndex(Item item, int idx) => item.Index = idx;
        protected override int GetItemIndex(Item item) => item.Index;
    }

    readonly Item a = new("a"), b = new("b"), c = new("c"), d = new("d");
    readonly Items list = new();

    void Fill(params Item[] items) => Array.ForEach(items, list.Add);

    /// <summary>Checks that the list contains exactly these items in this order, and that each item stores its index.</summary>
    void AssertHolds(params Item[] expected)
    {
        Assert.Equal(expected, list.buffer[..list.Count]);
        Assert.Equal(Enumerable.Range(0, expected.Length), expected.Select(item => item.Index));
        Assert.All(list.buffer[list.Count..], Assert.Null);
    }

    [Fact]
    public void Each_item_stores_its_index_after_every_change_of_the_list()
    {
        Fill(a, b);
        list.Insert(0, c);
        AssertHolds(c, a, b);
        list.Insert(5, d);      // An index outside the list appends the item.
        AssertHolds(c, a, b, d);

        // The removed item still stores its old index, which belongs to another item now.
        Assert.True(list.Remove(a));
        AssertHolds(c, b, d);
        Assert.Equal(1, a.Index);
        Assert.False(list.Remove(a));
        Assert.False(list.Contains(a));

        // Sort the items by their names.
        list.Sort((x, y) => string.CompareOrdinal(x!.ToString(), y!.ToString()));
        AssertHolds(b, c, d);
        Assert.Equal(2, list.RemoveAll(item => item != c));
        AssertHolds(c);
        Assert.Same(c, list.Pop());
        Assert.Null(list.Pop());
    }

    [Fact]
    public void A_delayed_removal_leaves_an_empty_slot_until_it_is_finished()
    {
        Fill(a, b, c);
        List<Item?> seen = [];
        foreach (var item in list)
        {
            if (item == a)
            {
                Assert.True(list.RemoveDelay(b));
                Assert.False(list.RemoveDelay(b));
                list.Add(d);
            }
            seen.Add(item);
        }
        // The loop has also visited the slot of b, which is now empty (null), and the item d, which was added during the loop.
        Assert.Equal([a, null, c, d], seen);
        Assert.Equal(1, list.IndexOf(null));

        Assert.Equal(1, list.FinishRemoveDelay());
        AssertHolds(a, c, d);
        Assert.Equal(0, list.FinishRemoveDelay());
    }

    [Fact]
    public void The_buffer_has_at_least_four_slots_and_doubles_when_it_is_full()
    {
        Assert.Equal(4, new Items(2).buffer.Length);
        Fill(a, b, c, d, new("e"));
        Assert.Equal(8, list.buffer.Length);
        // The five items have the indices 0 to 4, so there is nothing to remove at these indices.
        Assert.False(list.RemoveAt(-1) || list.RemoveAt(5));
    }
}
