namespace Trelm.Foundation;

/// <summary>One square of a loose quadtree, with the elements that fit it.</summary>
public sealed class QTNode : IReset, IDisposable
{
    readonly QTNode?[] children = new QTNode?[4];
    readonly List<QTElement> elements = new(2);
    Vector2 center;
    float extend;
    QTNode? parent;
    IQuadTree? tree;

    /// <summary>Twice as wide as the node's own square; every element of the node lies inside.</summary>
    public Bounds bounds { get; private set; }

    public bool hasChildren { get; private set; }
    public int objectCount => elements.Count;

    /// <summary>Children in the order (-x, -z), (+x, -z), (-x, +z), (+x, +z).</summary>
    public QTNode? GetChild(int i) => children[i];

    public QTElement GetElement(int i) => elements[i];

    /// <summary>The object of an element, null where it is no T.</summary>
    public T? GetObject<T>(int i) where T : class => elements[i].GetObject<T>();

    public void Init(IQuadTree tree, QTNode? parent, Vector2 center, float extend, Bounds bounds) =>
        (this.tree, this.parent, this.center, this.extend, this.bounds) = (tree, parent, center, extend, bounds);

    /// <summary>Whether a circle's centre lies in the node's own square, edges included, and the circle is no wider.</summary>
    public bool CheckContains(Vector2 pos, float radius) =>
        radius <= extend && MathF.Abs(pos.X - center.X) <= extend && MathF.Abs(pos.Y - center.Y) <= extend;

    /// <summary>Files the element under the nearest node upwards that holds it; one that has left the tree is recycled.</summary>
    public bool UpdateElement(QTElement element)
    {
        if (File(element)) return true;
        QTElement.Release(element);
        return false;
    }

    /// <summary>Files an element that this node contains as deep as its radius allows.</summary>
    public void UpdateElementDownward(QTElement element)
    {
        var node = this;
        while (element.m_radius <= node.extend * 0.5f && node.extend > tree!.minNodeSize)
        {
            if (!node.hasChildren) node.Divide();
            node = node.ChildAt(element.m_position);
        }
        node.elements.Add(element);
        element.Enter(node, node.center, node.extend);
    }

    public void PurgeChildren()
    {
        if (!hasChildren) return;
        var isEmpty = true;
        foreach (var child in children)
        {
            child!.PurgeChildren();
            isEmpty &= child is { hasChildren: false, objectCount: 0 };
        }
        if (!isEmpty) return;
        foreach (var child in children) Release(child!);
        Array.Clear(children);
        hasChildren = false;
    }

    /// <summary>Recycles the node with everything in and under it.</summary>
    public void Dispose()
    {
        foreach (var element in elements) QTElement.Release(element);
        if (hasChildren)
            foreach (var child in children) child!.Dispose();
        Release(this);
    }

    /// <summary>Outlines the squares in red and the elements in yellow, in the debug drawing.</summary>
    public void DrawGizmos(Vector3 worldCenter)
    {
        DebugUtil.DrawBounds(new(worldCenter + new Vector3(center.X, 0f, center.Y), new(extend, 0f, extend)), Color.Red);
        foreach (var element in elements)
            DebugUtil.DrawCircle(worldCenter + new Vector3(element.m_position.X, 0f, element.m_position.Y), element.m_radius, Color.Yellow, 6);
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

    /// <summary>Takes an element out of this node only.</summary>
    internal void Drop(QTElement element)
    {
        elements.Remove(element);
        element.Leave();
    }

    /// <summary>Takes the element out and files it where it belongs now; false, and in no node, where it has left the tree.</summary>
    internal bool Refile(QTElement element)
    {
        Drop(element);
        return parent is not null && parent.File(element);
    }

    /// <summary>Files an element that is in no node under the nearest one upwards that holds it; false where none does.</summary>
    internal bool File(QTElement element)
    {
        for (var node = this; node is not null; node = node.parent)
        {
            if (!node.CheckContains(element.m_position, element.m_radius)) continue;
            node.UpdateElementDownward(element);
            return true;
        }
        return false;
    }

    void Divide()
    {
        var half = extend * 0.5f;
        for (var i = 0; i < 4; i++)
        {
            Vector2 side = new((i & 1) == 0 ? -half : half, (i & 2) == 0 ? -half : half);
            children[i] = tree!.CreateNode(this, center + side, half);
        }
        hasChildren = true;
    }

    /// <summary>A point on a shared edge belongs to the lower child.</summary>
    QTNode ChildAt(Vector2 pos) => children[(pos.X <= center.X ? 0 : 1) + (pos.Y <= center.Y ? 0 : 2)]!;

    /// <summary>The free nodes of all trees.</summary>
    public sealed class NodePool : ObjectPoolT<QTNode, NodePool>;
}
