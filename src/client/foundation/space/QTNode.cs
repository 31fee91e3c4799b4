namespace Trelm.Foundation;

/// <summary>
/// A node of a quadtree. It covers a square of the ground, and holds the elements whose centre is in this square, except for those that fit
/// into one of its children.
/// </summary>
public sealed class QTNode : IReset, IDisposable
{
    readonly QTNode?[] children = new QTNode?[4];
    readonly List<QTElement> elements = new(2);
    Vector2 center;

    /// <summary>Half the width of the node's square.</summary>
    float extend;
    QTNode? parent;
    IQuadTree? tree;

    /// <summary>
    /// The box in which all elements of the node lie. It is twice as wide as the node's square, because elements can extend beyond the
    /// square.
    /// </summary>
    public Bounds bounds { get; private set; }

    public bool hasChildren { get; private set; }
    public int objectCount => elements.Count;

    /// <summary>Returns a child. The order of the children is (-x, -z), (+x, -z), (-x, +z), (+x, +z).</summary>
    public QTNode? GetChild(int i) => children[i];

    public QTElement GetElement(int i) => elements[i];

    /// <summary>Returns the object of an element, or null if the object is not a T.</summary>
    public T? GetObject<T>(int i) where T : class => elements[i].GetObject<T>();

    public void Init(IQuadTree tree, QTNode? parent, Vector2 center, float extend, Bounds bounds)
    {
        this.tree = tree;
        this.parent = parent;
        this.center = center;
        this.extend = extend;
        this.bounds = bounds;
    }

    /// <summary>
    /// Returns true when an element belongs to this node or to one below it: its centre is in the node's square or on its edge, and its
    /// radius is at most half the width of the square.
    /// </summary>
    public bool CheckContains(Vector2 pos, float radius) =>
        radius <= extend && MathF.Abs(pos.X - center.X) <= extend && MathF.Abs(pos.Y - center.Y) <= extend;

    /// <summary>
    /// Adds an element to the nearest node that contains it, from this one upwards. Returns false if there is none; the element is then
    /// released to its pool.
    /// </summary>
    public bool UpdateElement(QTElement element)
    {
        if (AddToFittingNode(element)) return true;
        QTElement.Release(element);
        return false;
    }

    /// <summary>
    /// Adds an element to this node, or to a smaller node below it if the radius allows that. The element has to fit into this node.
    /// </summary>
    public void UpdateElementDownward(QTElement element)
    {
        var node = this;
        // The field extend is half the width of a node's square, and a child has half of it. Go down as long as this half is at least as
        // large as the radius. The element may reach beyond the edge of the child's square.
        while (element.m_radius <= node.extend * 0.5f && node.extend > tree!.minNodeSize)
        {
            if (!node.hasChildren) node.Divide();
            node = node.ChildAt(element.m_position);
        }
        node.elements.Add(element);
        element.SetNode(node, node.center, node.extend);
    }

    /// <summary>Releases the nodes below this one, wherever all four children of a node are empty.</summary>
    public void PurgeChildren()
    {
        if (!hasChildren) return;
        var areAllEmpty = true;
        foreach (var child in children)
        {
            child!.PurgeChildren();
            areAllEmpty &= child is { hasChildren: false, objectCount: 0 };
        }
        if (!areAllEmpty) return;
        foreach (var child in children) Release(child!);
        Array.Clear(children);
        hasChildren = false;
    }

    /// <summary>Releases this node and everything in it and below it.</summary>
    public void Dispose()
    {
        foreach (var element in elements) QTElement.Release(element);
        if (hasChildren)
            foreach (var child in children) child!.Dispose();
        Release(this);
    }

    /// <summary>Shows the squares in red and the elements in yellow while debug drawing is on.</summary>
    public void DrawGizmos(Vector3 worldCenter)
    {
        Bounds square = new(worldCenter + new Vector3(center.X, 0f, center.Y), new(extend, 0f, extend));
        DebugUtil.DrawBounds(square, Color.Red);
        foreach (var element in elements)
        {
            var position = worldCenter + new Vector3(element.m_position.X, 0f, element.m_position.Y);
            DebugUtil.DrawCircle(position, element.m_radius, Color.Yellow, num: 6);
        }
        if (!hasChildren) return;
        foreach (var child in children) child!.DrawGizmos(worldCenter);
    }

    public void Reset()
    {
        Array.Clear(children);
        elements.Clear();
        hasChildren = false;
        parent = null;
        tree = null;
    }

    public static QTNode Get() => NodePool.Instance.Get();
    public static void Release(QTNode node) => NodePool.Instance.Release(node);
    public static void InitPool(int capacity) => NodePool.Instance.Init(capacity);

    /// <summary>Removes an element from this node. The element is not released, so it can be added to another node.</summary>
    internal void Drop(QTElement element)
    {
        elements.Remove(element);
        element.ClearNode();
    }

    /// <summary>
    /// Moves an element to the node where it belongs now. Returns false if the element has left the tree; it is then in no node.
    /// </summary>
    internal bool MoveToFittingNode(QTElement element)
    {
        Drop(element);
        return parent is not null && parent.AddToFittingNode(element);
    }

    /// <summary>
    /// Adds an element to the nearest node that contains it, starting with this node and then searching its parents. Returns false if there
    /// is none.
    /// </summary>
    internal bool AddToFittingNode(QTElement element)
    {
        for (var node = this; node is not null; node = node.parent)
        {
            if (!node.CheckContains(element.m_position, element.m_radius)) continue;
            node.UpdateElementDownward(element);
            return true;
        }
        return false;
    }

    /// <summary>Creates the four children, each of which covers a quarter of the square.</summary>
    void Divide()
    {
        var half = extend * 0.5f;
        for (var i = 0; i < 4; i++)
        {
            // Bit 0 of the index selects the side on the x axis, and bit 1 the side on the z axis.
            Vector2 offset = new((i & 1) == 0 ? -half : half, (i & 2) == 0 ? -half : half);
            children[i] = tree!.CreateNode(this, center + offset, half);
        }
        hasChildren = true;
    }

    /// <summary>
    /// Returns the child in whose square a point lies. A point on the border between two children belongs to the one with the lower
    /// coordinate.
    /// </summary>
    QTNode ChildAt(Vector2 pos)
    {
        var column = pos.X <= center.X ? 0 : 1;
        var row = pos.Y <= center.Y ? 0 : 2;
        return children[column + row]!;
    }

    /// <summary>The pool of unused nodes, which all trees share.</summary>
    public sealed class NodePool : ObjectPoolT<QTNode, NodePool>;
}
