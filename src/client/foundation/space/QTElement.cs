namespace Trelm.Foundation;

/// <summary>An object's place in a loose quadtree.</summary>
public sealed class QTElement : IReset, IDisposable
{
    public Vector2 m_position;
    public float m_radius;
    public object? m_object;

    // The square of the node, kept here because thousands ask every frame whether they are still in it.
    Vector2 center;
    float extend = float.PositiveInfinity;

    /// <summary>The node that holds it, or null.</summary>
    public QTNode? m_currentNode { get; private set; }

    public void Init<T>(T obj, Vector2 pos, float radius) where T : class
    {
        (m_object, m_position, m_radius) = (obj, pos, radius);
        Leave();
    }

    public T? GetObject<T>() where T : class => m_object as T;

    /// <summary>Moves the element; false means that it has left the tree and is recycled: drop it.</summary>
    public bool UpdatePosition(Vector2 pos)
    {
        m_position = pos;
        if (m_radius <= extend && MathF.Abs(pos.X - center.X) <= extend && MathF.Abs(pos.Y - center.Y) <= extend) return true;
        if (m_currentNode is not { } node || node.Refile(this)) return true;
        Release(this);
        return false;
    }

    /// <summary>Moves and resizes the element; one that fits nowhere stays the caller's, in no node.</summary>
    public void UpdatePosition(Vector2 pos, float radius)
    {
        m_position = pos;
        m_radius = radius;
        if (m_currentNode is { } node && !node.CheckContains(pos, radius)) node.Refile(this);
    }

    public void Reset()
    {
        m_object = null;
        Leave();
    }

    public void Dispose() => Release(this);

    public static QTElement Get() => ElementPool.Instance.Get();
    public static void Release(QTElement element) => ElementPool.Instance.Release(element);
    public static void InitPool(int capacity) => ElementPool.Instance.Init(capacity);

    internal void Enter(QTNode node, Vector2 center, float extend) =>
        (m_currentNode, this.center, this.extend) = (node, center, extend);

    /// <summary>Outside every node there is no square to leave.</summary>
    internal void Leave() => (m_currentNode, extend) = (null, float.PositiveInfinity);

    /// <summary>The free elements of all trees.</summary>
    public sealed class ElementPool : ObjectPoolT<QTElement, ElementPool>;
}
