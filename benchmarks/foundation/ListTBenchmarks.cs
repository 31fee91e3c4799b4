using Trelm.Foundation;

namespace Trelm.Benchmarks.Foundation;

/// <summary>Compares linked lists as a least-recently-used queue: every item is added, moved to the end once, and removed.</summary>
public class ListTBenchmarks
{
    const int Items = 256;

    readonly ListT<string> list = new(Items);
    readonly ListT<string>.Node[] nodes = new ListT<string>.Node[Items];
    readonly LinkedList<string> linked = new();
    readonly LinkedListNode<string>[] linkedNodes = new LinkedListNode<string>[Items];

    /// <summary>Uses the linked list of the .NET framework.</summary>
    [Benchmark(Baseline = true)]
    public void LinkedList()
    {
        for (var i = 0; i < Items; i++) linkedNodes[i] = linked.AddLast("item");
        foreach (var node in linkedNodes)
        {
            linked.Remove(node);
            linked.AddLast(node);
        }
        foreach (var node in linkedNodes) linked.Remove(node);
    }

    /// <summary>Uses the client's own linked list.</summary>
    [Benchmark]
    public void ListT()
    {
        for (var i = 0; i < Items; i++) nodes[i] = list.Push("item");
        foreach (var node in nodes) list.MoveNodeToTail(node);
        foreach (var node in nodes) list.Remove(node);
    }
}
