using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Finds the objects in view on a large map.</summary>
/// <remarks>An object wider than a tile fits none and gets no place.</remarks>
public sealed class TiledQuadTreeT<T> : TiledQuadTree where T : class
{
    const float MaxHeight = 6f;

    /// <summary>What the last update found.</summary>
    public readonly List<T> activeObjs = new(128);

    QuadTree<T>[] quadtrees = [];

    public override void Init<P>(Vector2 worldOrigin, Vector2 worldSize, Vector2 tileSize, float minSize)
    {
        base.Init<P>(worldOrigin, worldSize, tileSize, minSize);
        var extend = MathF.Max(tileSize.X, tileSize.Y) * 0.5f;
        quadtrees = new QuadTree<T>[size.X * size.Y];
        for (var i = 0; i < quadtrees.Length; i++) quadtrees[i] = new(GetPosition(i), extend, minSize, 0f, MaxHeight);
    }

    public QuadTree<T>? GetQuadTree(int index) => (uint)index < (uint)quadtrees.Length ? quadtrees[index] : null;
    public QuadTree<T>? GetQuadTree(int x, int y) => GetQuadTree(GetIndex(x, y));

    /// <summary>That of the tile under a point.</summary>
    public QuadTree<T>? GetQuadTree(Vector2 position)
    {
        var (x, y) = GetCoord(position);
        return GetQuadTree(x, y);
    }

    /// <summary>The object's place, by which it is moved and removed; null where no tile has room for it.</summary>
    public QTElement? AddObject(T obj, Vector2 position, float radius) => GetQuadTree(position)?.AddObject(obj, position, radius);

    /// <summary>Takes an object over from another tree, with its place; false, and then in no tree, where no tile has room for it.</summary>
    public bool TakeOver(QTElement element)
    {
        element.m_currentNode?.Drop(element);
        return GetQuadTree(element.m_position) is { rootNode: { } root } && root.File(element);
    }

    /// <summary>Takes an object out; it may have come to the very edge of its tile, or over it.</summary>
    public void RemoveObject(QTElement element) => (GetQuadTree(element.m_position) ?? quadtrees[0]).RemoveElement(element);

    /// <summary>Gives up squares that have become empty.</summary>
    public void Purge()
    {
        foreach (var tree in quadtrees) tree.Purge();
    }

    public override void UpdateQuadtree(Vector2 viewMin, Vector2 viewMax)
    {
        if (intersectProxy is not AABBIntersect view) return;
        Purge();
        activeObjs.Clear();
        (view.boundsMin, view.boundsMax) = (viewMin, viewMax);
        // what stands in the tiles around may reach into the view
        Int2 first = Int2.Max(GetCoord(viewMin) - Int2.One, Int2.Zero), last = Int2.Min(GetCoord(viewMax) + Int2.One, size - Int2.One);
        for (var y = first.Y; y <= last.Y; y++)
            for (var x = first.X; x <= last.X; x++) QuadtreeHelper.TravelQuadtree(quadtrees[x + y * size.X].rootNode!, activeObjs, view);
    }

    public override void UpdateQuadtree(Plane[] planes)
    {
        if (intersectProxy is not FrustumIntersect view) return;
        Purge();
        activeObjs.Clear();
        view.planes = planes;
        foreach (var tree in quadtrees) QuadtreeHelper.TravelQuadtree(tree.rootNode!, activeObjs, view);
    }

    public override bool Intersect(Vector2 position, float radius)
    {
        Vector2 reach = new(radius);
        return intersectProxy!.Intersect(position - reach, position + reach) != IntersectResult.Outside;
    }

    public override void DrawGizmos(Vector2 center)
    {
        foreach (var tree in quadtrees) tree.DrawGizmos(new(center.X, 0f, center.Y));
    }

    public override void Dispose()
    {
        foreach (var tree in quadtrees) tree.Dispose();
    }
}
