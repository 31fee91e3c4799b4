using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Holds the tiled quadtrees of a map, one for each type of object.</summary>
public sealed class TiledQuadtreeManager
{
    readonly SectorManagerRuntime manager;
    TypeDictionary<TiledQuadTree> m_quadtrees = new();

    public TiledQuadtreeManager(SectorManagerRuntime manager)
    {
        this.manager = manager;
        Intance = this;
    }

    /// <summary>The manager that was created last, or null.</summary>
    public static TiledQuadtreeManager? Intance { get; private set; }

    public void OnRestartGame() => m_quadtrees = new();
    public void OnChangeMap() => m_quadtrees = new();

    /// <summary>Creates the quadtree for a type of object.</summary>
    /// <typeparam name="P">
    /// Form of the view: <see cref="AABBIntersect"/> for a rectangle on the ground, <see cref="FrustumIntersect"/> for the view of a
    /// camera.
    /// </typeparam>
    public TiledQuadTree AddQuadtree<T, P>(Vector2 tileSize, float minSize) where T : class where P : IIntersectProxy, new()
    {
        TiledQuadTreeT<T> tree = new();
        tree.Init<P>(manager.MapOrigin, manager.MapSize, tileSize, minSize);
        m_quadtrees.Add<T>(tree);
        return tree;
    }

    /// <summary>
    /// Adds an object to the quadtree for its type. Returns null if there is no such quadtree or the object does not fit into it.
    /// </summary>
    public QTElement? AddObject<T>(T obj, Vector2 position, float radius) where T : class => GetTree<T>()?.AddObject(obj, position, radius);

    public void RemoveObject<T>(QTElement element) where T : class => GetTree<T>()?.RemoveObject(element);

    /// <summary>Returns the objects that were in view at the last update, or null if there is no quadtree for the type.</summary>
    public List<T>? GetActiveObjects<T>() where T : class => GetTree<T>()?.activeObjs;

    public void UpdateViewQuadTree<T>(Plane[] planes) where T : class => GetTree<T>()?.UpdateQuadtree(planes);
    public void UpdateViewQuadTree<T>(Vector2 viewMin, Vector2 viewMax) where T : class => GetTree<T>()?.UpdateQuadtree(viewMin, viewMax);

    /// <summary>Finds the objects in view in the quadtrees of all types.</summary>
    public void UpdateViewQuadTree(Plane[] planes)
    {
        foreach (var tree in m_quadtrees.Values) tree.UpdateQuadtree(planes);
    }

    /// <inheritdoc cref="UpdateViewQuadTree(Plane[])"/>
    public void UpdadeViewQuadTree(Vector2 viewMin, Vector2 viewMax)
    {
        foreach (var tree in m_quadtrees.Values) tree.UpdateQuadtree(viewMin, viewMax);
    }

    TiledQuadTreeT<T>? GetTree<T>() where T : class => m_quadtrees.Get<T>() as TiledQuadTreeT<T>;
}
