namespace Trelm.Foundation;

/// <summary>An object's place in a loose quadtree.</summary>
public sealed class QTElement : IReset, IDisposable
{
    public Vector2 m_position;
    public float m_radius;
    public object? m_object;

    /// <summary>The node that holds it, or null.</summary>
    public QTNode? m_currentNode;

    public void Init<T>(T obj, Vector2 pos, float radius) where T : class =>
        (m_object, m_position, m_radius, m_currentNode) = (obj, pos, radius, null);

    public T? GetObject<T>() where T : class => m_object as T;

    /// <summary>Moves the element; false means that it has left the tree and is recycled: drop it.</summary>
    public bool UpdatePosition(Vector2 pos)
    {
        m_position = pos;
        if (IsInPlace || m_currentNode!.Refile(this)) return true;
        Release(this);
        return false;
    }

    /// <summary>Moves and resizes the element; one that fits nowhere stays the caller's, in no node.</summary>
    public void UpdatePosition(Vector2 pos, float radius)
    {
        m_position = pos;
        m_radius = radius;
        if (!IsInPlace) m_currentNode!.Refile(this);
    }

    public void Reset()
    {
        m_object = null;
        m_currentNode = null;
    }

    public void Dispose() => Release(this);

    public static QTElement Get() => ElementPool.Instance.Get();
    public static void Release(QTElement element) => ElementPool.Instance.Release(element);
    public static void InitPool(int capacity) => ElementPool.Instance.Init(capacity);

    bool IsInPlace => m_currentNode is null || m_currentNode.CheckContains(m_position, m_radius);

    /// <summary>The free elements of all trees.</summary>
    public sealed class ElementPool : ObjectPoolT<QTElement, ElementPool>;
}
