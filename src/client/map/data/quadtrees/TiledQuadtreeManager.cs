using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A map's tiled quadtrees, one for each type of object.</summary>
public sealed class TiledQuadtreeManager
{
    readonly SectorManagerRuntime manager;
    TypeDictionary<TiledQuadTree> m_quadtrees = new();

    public TiledQuadtreeManager(SectorManagerRuntime manager)
    {
        this.manager = manager;
        Intance = this;
    }

    /// <summary>The one made last; null for none.</summary>
    public static TiledQuadtreeManager? Intance { get; private set; }

    public void OnRestartGame() => m_quadtrees = new();
    public void OnChangeMap() => m_quadtrees = new();

    /// <summary>Makes the tree for a type of object.</summary>
    /// <typeparam name="P">How its view is given.</typeparam>
    public TiledQuadTree AddQuadtree<T, P>(Vector2 tileSize, float minSize) where T : class where P : IIntersectProxy, new()
    {
        TiledQuadTreeT<T> tree = new();
        tree.Init<P>(manager.MapOrigin, manager.MapSize, tileSize, minSize);
        m_quadtrees.Add<T>(tree);
        return tree;
    }

    /// <summary>Null without a tree for the type, or outside the map.</summary>
    public QTElement? AddObject<T>(T obj, Vector2 position, float radius) where T : class => TreeOf<T>()?.AddObject(obj, position, radius);

    public void RemoveObject<T>(QTElement element) where T : class => TreeOf<T>()?.RemoveObject(element);

    /// <summary>What the last update found; null without a tree for the type.</summary>
    public List<T>? GetActiveObjects<T>() where T : class => TreeOf<T>()?.activeObjs;

    public void UpdateViewQuadTree<T>(Plane[] planes) where T : class => TreeOf<T>()?.UpdateQuadtree(planes);
    public void UpdateViewQuadTree<T>(Vector2 viewMin, Vector2 viewMax) where T : class => TreeOf<T>()?.UpdateQuadtree(viewMin, viewMax);

    /// <summary>Updates the trees of all types.</summary>
    public void UpdateViewQuadTree(Plane[] planes)
    {
        foreach (var tree in m_quadtrees.Values) tree.UpdateQuadtree(planes);
    }

    /// <inheritdoc cref="UpdateViewQuadTree(Plane[])"/>
    public void UpdadeViewQuadTree(Vector2 viewMin, Vector2 viewMax)
    {
        foreach (var tree in m_quadtrees.Values) tree.UpdateQuadtree(viewMin, viewMax);
    }

    TiledQuadTreeT<T>? TreeOf<T>() where T : class => m_quadtrees.Get<T>() as TiledQuadTreeT<T>;
}
