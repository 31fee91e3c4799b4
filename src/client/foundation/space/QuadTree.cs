namespace Trelm.Foundation;

/// <summary>
/// A tree that makes it fast to find the moving objects in an area of the ground. Each node covers a square and has four children that
/// cover its quarters.
/// </summary>
/// <remarks>
/// The tree is a loose quadtree: an object belongs to the node that contains its centre, and can extend beyond the square of this node. Its
/// depth in the tree depends only on its radius, not on the number of objects. Nodes and elements are pooled, so use the tree on the main
/// thread only.
/// </remarks>
public sealed class QuadTree<T> : IQuadTree, IDisposable where T : class
{
    readonly float minHeight, maxHeight;

    /// <summary>Creates an empty tree for a square of the ground.</summary>
    /// <param name="pos">The centre of the square.</param>
    /// <param name="initExtend">Half the width of the square.</param>
    /// <param name="minNodeSize">A node is divided only if half the width of its square is greater than this.</param>
    /// <param name="minHeight">Lower end of the nodes' boxes.</param>
    /// <param name="maxHeight">Upper end of the nodes' boxes.</param>
    public QuadTree(Vector2 pos, float initExtend, float minNodeSize = 1f, float minHeight = -1f, float maxHeight = 1f)
    {
        this.minNodeSize = minNodeSize;
        this.minHeight = minHeight;
        this.maxHeight = maxHeight;
        QTNode.InitPool(32);
        QTElement.InitPool(64);
        rootNode = CreateNode(null, pos, initExtend);
    }

    /// <summary>The node that covers the whole tree, or null after the tree was disposed.</summary>
    public QTNode? rootNode { get; private set; }

    public float minNodeSize { get; }

    /// <summary>Creates a node that covers a square. <paramref name="extend"/> is half the width of this square.</summary>
    public QTNode CreateNode(QTNode? parent, Vector2 center, float extend)
    {
        var node = QTNode.Get();
        // The box is twice as wide as the node's square, because the circle of an element can extend beyond the square.
        Vector3 low = new(center.X - extend * 2f, minHeight, center.Y - extend * 2f);
        Vector3 high = new(center.X + extend * 2f, maxHeight, center.Y + extend * 2f);
        node.Init(this, parent, center, extend, Bounds.FromCorners(low, high));
        return node;
    }

    /// <summary>Adds an object and returns its element, or null if the object does not fit into the tree.</summary>
    public QTElement? AddObject(T obj, Vector2 position, float radius)
    {
        var element = QTElement.Get();
        element.Init(obj, position, radius);
        return rootNode!.UpdateElement(element) ? element : null;
    }

    /// <summary>Removes an element and releases it to its pool.</summary>
    public void RemoveElement(QTElement element)
    {
        element.m_currentNode?.Drop(element);
        QTElement.Release(element);
    }

    /// <summary>Removes nodes that have become empty.</summary>
    public void Purge() => rootNode!.PurgeChildren();

    /// <summary>Shows the tree while debug drawing is on.</summary>
    public void DrawGizmos(Vector3 worldCenter) => rootNode!.DrawGizmos(worldCenter);

    public void Dispose()
    {
        rootNode?.Dispose();
        rootNode = null;
    }
}
