namespace Trelm.Foundation;

/// <summary>A doubly linked list whose nodes come from a pool. Several lists can share one pool.</summary>
public sealed class ListT<T>
{
    readonly NodePool pool;

    public ListT(int capacity) : this(new NodePool(capacity)) { }
    public ListT(NodePool pool) => this.pool = pool;

    public Node? Head { get; private set; }
    public Node? Tail { get; private set; }
    public int Count { get; private set; }

    /// <summary>The value at the index. An index outside the list means its nearer end. An empty list returns the default value.</summary>
    public T? this[int index]
    {
        get => MoveTo(index) is { } node ? node.value : default;
        set
        {
            if (MoveTo(index) is { } node) node.value = value!;
        }
    }

    /// <summary>
    /// Returns the node at the index, or at the nearer end if the index is outside the list. Returns null if the list is empty.
    /// </summary>
    public Node? MoveTo(int index)
    {
        Node? node;
        // Start at the end of the list that is nearer to the index.
        if (index < Count / 2)
        {
            node = Head;
            for (var steps = index; steps > 0; steps--) node = node!.next;
            return node;
        }
        node = Tail;
        for (var steps = Count - 1 - index; steps > 0; steps--) node = node!.prev;
        return node;
    }

    public Node Insert(int index, T value) => Insert(index, NewNode(value));

    /// <summary>
    /// Inserts a node before the one at the index. The node must not be in a list. An index outside the list means its nearer end.
    /// </summary>
    public Node Insert(int index, Node node)
    {
        if (index >= Count) Link(node, prev: Tail, next: null);
        else if (index <= 0) Link(node, prev: null, next: Head);
        else
        {
            var next = MoveTo(index)!;
            Link(node, next.prev, next);
        }
        return node;
    }

    /// <summary>Inserts a value directly after a node of this list. The node may be null only if the list is empty.</summary>
    public Node Append(Node? after, T value)
    {
        var node = NewNode(value);
        if (Count == 0) Link(node, prev: null, next: null);
        else Link(node, after, after!.next);
        return node;
    }

    /// <summary>Removes a node and returns the one that followed it. The removed node goes back to the pool.</summary>
    public Node? Remove(Node? node)
    {
        if (node is null) return null;
        var next = node.next;
        Unlink(node);
        pool.Release(node);
        return next;
    }

    /// <summary>Removes the first value that is equal. Returns its index, or -1 if there is none.</summary>
    public int Remove(T value)
    {
        var index = 0;
        for (var node = Head; node is not null; node = node.next, index++)
        {
            if (!EqualityComparer<T>.Default.Equals(node.value, value)) continue;
            Remove(node);
            return index;
        }
        return -1;
    }

    /// <summary>Removes and returns the value at the index, or returns the default value if the index is outside the list.</summary>
    public T? RemoveAt(int index)
    {
        if ((uint)index >= (uint)Count) return default;
        var node = MoveTo(index)!;
        var value = node.value;
        Remove(node);
        return value;
    }

    /// <summary>Removes all matching values and returns their number.</summary>
    public int RemoveAll(Predicate<T>? match)
    {
        if (match is null) return 0;
        var countBefore = Count;
        var node = Head;
        while (node is not null) node = match(node.value) ? Remove(node) : node.next;
        return countBefore - Count;
    }

    public void MoveNodeToTail(Node? node)
    {
        if (node is null || node == Tail) return;
        Unlink(node);
        Link(node, prev: Tail, next: null);
    }

    public Node Push(T value) => Insert(Count, value);
    public T? Pop() => RemoveAt(Count - 1);
    public T? Back() => Tail is { } tail ? tail.value : default;

    /// <summary>Removes all values and returns their nodes to the pool.</summary>
    public void Clear()
    {
        var node = Head;
        while (node is not null)
        {
            var next = node.next;
            pool.Release(node);
            node = next;
        }
        Head = null;
        Tail = null;
        Count = 0;
    }

    Node NewNode(T value)
    {
        var node = pool.Get();
        node.value = value;
        return node;
    }

    /// <summary>Inserts a node between two neighbours. If one of them is null, the node becomes that end of the list.</summary>
    void Link(Node node, Node? prev, Node? next)
    {
        node.prev = prev;
        node.next = next;
        if (prev is null) Head = node;
        else prev.next = node;
        if (next is null) Tail = node;
        else next.prev = node;
        Count++;
    }

    /// <summary>Takes a node out of the list by connecting its neighbours. The node does not go back to the pool.</summary>
    void Unlink(Node node)
    {
        if (node.prev is null) Head = node.next;
        else node.prev.next = node.next;
        if (node.next is null) Tail = node.prev;
        else node.next.prev = node.prev;
        Count--;
    }

    /// <summary>A node of the list. After its removal, another list can use the node, so do not keep references to it.</summary>
    public sealed class Node : IReset
    {
        public T value = default!;
        public Node? prev, next;

        public void Reset()
        {
            value = default!;
            prev = null;
            next = null;
        }
    }

    /// <summary>The pool of unused nodes, for one or more lists.</summary>
    public sealed class NodePool : ObjectPoolT<Node, NodePool>
    {
        public NodePool() { }
        public NodePool(int capacity) : base(capacity) { }
    }
}
