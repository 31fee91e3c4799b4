using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class SortedContainerTests
{
    static readonly Comparison<int> ascending = (x, y) => x.CompareTo(y);

    [Fact]
    public void A_sorted_array_inserts_an_equal_key_before_the_one_that_the_search_finds()
    {
        SortedArrayT<int, string> array = new(ascending, 2);
        foreach (var (key, value) in new[] { (5, "a"), (5, "b"), (9, "c"), (9, "d"), (7, "e"), (7, "f") }) array.Add(key, value);

        // The second pair of each key was inserted before the first one.
        Assert.Equal([5, 5, 7, 7, 9, 9], array.Keys[..array.Count]);
        Assert.Equal(["b", "a", "f", "e", "d", "c"], array.Values[..array.Count]);
        Assert.True(array.Contains(7) && !array.Contains(8));

        // The search looks at both ends of the array first, so it finds and removes the last pair with the key 9. The key 8 and the index
        // -1 do not exist, so these calls remove nothing.
        array.Remove(9);
        array.Remove(8);
        array.RemoveAt(-1);
        Assert.Equal(["b", "a", "f", "e", "d"], array.Values[..array.Count]);
        Assert.Equal(("d", null), (array[4], array[5]));
    }

    [Fact]
    public void A_sorted_list_keeps_each_key_and_its_value_at_the_same_index()
    {
        SortedListT<int, string> list = new(1);
        foreach (var key in new[] { 3, 1, 2, 5, 4 }) list.Add(key, $"v{key}", ascending);
        list.RemoveKey(9);      // This key does not exist.
        list.RemoveKey(2);
        list.Remove("v5");
        // The keys 1, 3 and 4 are left.
        Assert.Equal((3, 3), (list.Count, list.Values.Count));
        for (var i = 0; i < 3; i++) Assert.Equal($"v{list.Keys[i]}", list.Values[i]);
        Assert.Equal((1, 3, 4), (list.Keys[0], list.Keys[1], list.Keys[2]));
    }
}
