namespace Trelm.Foundation;

/// <summary>Stands for an object in a quadtree. Holds the object, its position, its radius, and the node to which it belongs.</summary>
public sealed class QTElement : IReset, IDisposable
{
    public Vector2 m_position;
    public float m_radius;
    public object? m_object;

    // PERF: A copy of the node's square (its centre and half its width). In every frame, thousands of elements check whether they are still
    // inside.
    Vector2 center;

    /// <summary>Half the width of the node's square.</summary>
    float extend = float.PositiveInfinity;

    /// <summary>The node that holds this element, or null.</summary>
    public QTNode? m_currentNode { get; private set; }

    public void Init<T>(T obj, Vector2 pos, float radius) where T : class
    {
        m_object = obj;
        m_position = pos;
        m_radius = radius;
        ClearNode();
    }

    public T? GetObject<T>() where T : class => m_object as T;

    /// <summary>
    /// Moves the element. Returns false if it has left the tree: it is then back in its pool and must not be used any more.
    /// </summary>
    public bool UpdatePosition(Vector2 pos)
    {
        m_position = pos;
        // Only the centre has to be in the node's square. The element may reach out of it, but must not be larger than the square.
        var isStillInSquare = m_radius <= extend && MathF.Abs(pos.X - center.X) <= extend && MathF.Abs(pos.Y - center.Y) <= extend;
        if (isStillInSquare) return true;
        // An element without a node is in no tree, so it cannot leave one.
        if (m_currentNode is null || m_currentNode.MoveToFittingNode(this)) return true;
        Release(this);
        return false;
    }

    /// <summary>
    /// Moves the element and changes its radius. If the element no longer fits into the tree, it is removed from the tree, but the caller
    /// can still use it.
    /// </summary>
    public void UpdatePosition(Vector2 pos, float radius)
    {
        m_position = pos;
        m_radius = radius;
        if (m_currentNode is null || m_currentNode.CheckContains(pos, radius)) return;
        m_currentNode.MoveToFittingNode(this);
    }

    public void Reset()
    {
        m_object = null;
        ClearNode();
    }

    public void Dispose() => Release(this);

    public static QTElement Get() => ElementPool.Instance.Get();
    public static void Release(QTElement element) => ElementPool.Instance.Release(element);
    public static void InitPool(int capacity) => ElementPool.Instance.Init(capacity);

    /// <summary>Stores the node to which the element belongs, and a copy of the node's square.</summary>
    internal void SetNode(QTNode node, Vector2 center, float extend)
    {
        m_currentNode = node;
        this.center = center;
        this.extend = extend;
    }

    /// <summary>
    /// Removes the reference to the node, and replaces the copy of the node's square by an infinite one. No position is outside of it, so
    /// <see cref="UpdatePosition(Vector2)"/> never searches for another node.
    /// </summary>
    internal void ClearNode()
    {
        m_currentNode = null;
        extend = float.PositiveInfinity;
    }

    /// <summary>The pool of unused elements, which all trees share.</summary>
    public sealed class ElementPool : ObjectPoolT<QTElement, ElementPool>;
}
