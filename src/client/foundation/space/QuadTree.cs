namespace Trelm.Foundation;

/// <summary>A loose quadtree over the ground plane: it finds objects by their box and files them again as they move.</summary>
/// <remarks>An object lies at the depth that fits its radius, however many lie there. Nodes and elements are pooled; for the main thread.</remarks>
public sealed class QuadTree<T> : IQuadTree, IDisposable where T : class
{
    readonly float minHeight, maxHeight;

    public QuadTree(Vector2 pos, float initExtend, float minNodeSize = 1f, float minHeight = -1f, float maxHeight = 1f)
    {
        this.minNodeSize = minNodeSize;
        this.minHeight = minHeight;
        this.maxHeight = maxHeight;
        QTNode.InitPool(32);
        QTElement.InitPool(64);
        rootNode = CreateNode(null, pos, initExtend);
    }

    /// <summary>Null once the tree is disposed.</summary>
    public QTNode? rootNode { get; private set; }

    public float minNodeSize { get; }

    public QTNode CreateNode(QTNode? parent, Vector2 center, float extend)
    {
        var node = QTNode.Get();
        // twice as wide as the node's square, so that an element's circle lies in it wherever its centre is
        Vector3 low = new(center.X - extend * 2f, minHeight, center.Y - extend * 2f);
        Vector3 high = new(center.X + extend * 2f, maxHeight, center.Y + extend * 2f);
        node.Init(this, parent, center, extend, Bounds.FromCorners(low, high));
        return node;
    }

    /// <summary>The element that stands for the object; null where its circle does not fit the tree.</summary>
    public QTElement? AddObject(T obj, Vector2 position, float radius)
    {
        var element = QTElement.Get();
        element.Init(obj, position, radius);
        return rootNode!.UpdateElement(element) ? element : null;
    }

    /// <summary>Takes the element out and recycles it.</summary>
    public void RemoveElement(QTElement element)
    {
        element.m_currentNode?.Drop(element);
        QTElement.Release(element);
    }

    /// <summary>Merges the quads that have become empty.</summary>
    public void Purge() => rootNode!.PurgeChildren();

    /// <summary>Shows the tree in the debug drawing.</summary>
    public void DrawGizmos(Vector3 worldCenter) => rootNode!.DrawGizmos(worldCenter);

    public void Dispose()
    {
        rootNode?.Dispose();
        rootNode = null;
    }
}
