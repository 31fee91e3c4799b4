using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class ListTTests
{
    readonly ListT<int> list = new(2);

    /// <summary>Returns the values from the head to the tail.</summary>
    static int[] Forward(ListT<int> list)
    {
        List<int> values = [];
        for (var node = list.Head; node is not null; node = node.next) values.Add(node.value);
        return [.. values];
    }

    /// <summary>Checks that the list contains exactly these values, read in both directions.</summary>
    void AssertHolds(params int[] expected)
    {
        Assert.Equal(expected, Forward(list));
        List<int> back = [];
        for (var node = list.Tail; node is not null; node = node.prev) back.Add(node.value);
        Assert.Equal(expected.Reverse(), back);
        Assert.Equal(expected.Length, list.Count);
    }

    [Fact]
    public void The_links_in_both_directions_match_after_every_change()
    {
        for (var i = 1; i <= 4; i++) list.Push(i);
        list.Insert(index: 0, 0);
        list.Insert(index: 2, 9);
        list.Insert(index: 99, 5);      // An index behind the end appends the value.
        AssertHolds(0, 1, 9, 2, 3, 4, 5);

        // Removing a value returns the index that it had, or -1 if the list does not contain it.
        Assert.Equal(2, list.Remove(9));
        Assert.Equal(-1, list.Remove(9));
        list.Append(list.Head, 7);      // This inserts the value directly after the head.
        AssertHolds(0, 7, 1, 2, 3, 4, 5);

        // Remove the values 1, 3 and 5.
        Assert.Equal(3, list.RemoveAll(value => value % 2 == 1 && value < 7));
        AssertHolds(0, 7, 2, 4);
        list.MoveNodeToTail(list.Head);
        AssertHolds(7, 2, 4, 0);

        // Removing a node returns the next one. Behind the tail, there is none.
        Assert.Null(list.Remove(list.Tail));
        Assert.Equal(4, list.Pop());
        AssertHolds(7, 2);
    }

    [Fact]
    public void An_index_outside_the_list_reads_the_nearer_end_but_removes_nothing()
    {
        // An empty list returns the default value, which is 0.
        Assert.Equal(0, list[3]);
        Assert.Equal(0, list.Pop());

        for (var i = 1; i <= 3; i++) list.Push(i);
        Assert.Equal((1, 3), (list[-1], list[3]));
        Assert.Equal(0, list.RemoveAt(3));      // Nothing was removed, so this is the default value, too.
        AssertHolds(1, 2, 3);
    }

    [Fact]
    public void Several_lists_can_use_the_nodes_of_one_pool()
    {
        ListT<string>.NodePool pool = new(1);
        ListT<string> one = new(pool), other = new(pool);
        var node = one.Push("a");
        // The first list returns its node to the pool, and the second list takes it.
        one.Clear();
        Assert.Null(node.value);
        Assert.Same(node, other.Push("b"));
        Assert.Equal(1, pool.totalCount);
    }
}
