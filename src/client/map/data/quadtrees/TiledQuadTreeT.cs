using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Finds the objects of one type that are in view on a large map.</summary>
/// <remarks>Objects that are wider than a tile cannot be added.</remarks>
public sealed class TiledQuadTreeT<T> : TiledQuadTree where T : class
{
    /// <summary>Greatest height of the objects above the ground.</summary>
    const float MaxHeight = 6f;

    /// <summary>The objects that were in view at the last update.</summary>
    public readonly List<T> activeObjs = new(128);

    /// <summary>The quadtrees of the tiles, row by row.</summary>
    QuadTree<T>[] quadtrees = [];

    public override void Init<P>(Vector2 worldOrigin, Vector2 worldSize, Vector2 tileSize, float minSize)
    {
        base.Init<P>(worldOrigin, worldSize, tileSize, minSize);
        var halfTileSize = MathF.Max(tileSize.X, tileSize.Y) * 0.5f;
        quadtrees = new QuadTree<T>[size.X * size.Y];
        for (var i = 0; i < quadtrees.Length; i++)
            quadtrees[i] = new(GetPosition(i), halfTileSize, minSize, minHeight: 0f, maxHeight: MaxHeight);
    }

    public QuadTree<T>? GetQuadTree(int index) => (uint)index < (uint)quadtrees.Length ? quadtrees[index] : null;
    public QuadTree<T>? GetQuadTree(int x, int y) => GetQuadTree(GetIndex(x, y));

    /// <summary>Returns the quadtree of the tile at a position, or null outside the map.</summary>
    public QuadTree<T>? GetQuadTree(Vector2 position)
    {
        var (x, y) = GetCoord(position);
        return GetQuadTree(x, y);
    }

    /// <summary>
    /// Adds an object and returns its element, which is needed to move or remove the object. Returns null if the object is outside the map
    /// or wider than a tile.
    /// </summary>
    public QTElement? AddObject(T obj, Vector2 position, float radius) => GetQuadTree(position)?.AddObject(obj, position, radius);

    /// <summary>
    /// Moves an element with its object from another quadtree to this one. Returns false if the object is outside the map or wider than a
    /// tile. The element then belongs to no quadtree.
    /// </summary>
    public bool TakeOver(QTElement element)
    {
        element.m_currentNode?.Drop(element);
        return GetQuadTree(element.m_position) is { rootNode: { } root } && root.AddToFittingNode(element);
    }

    /// <summary>Removes an object. This also works if the object has moved to the edge of its tile or beyond.</summary>
    public void RemoveObject(QTElement element)
    {
        // Each quadtree can remove the elements of all others, so use any of them if the object is outside the map.
        var tree = GetQuadTree(element.m_position) ?? quadtrees[0];
        tree.RemoveElement(element);
    }

    /// <summary>Merges squares of the quadtrees that have become empty.</summary>
    public void Purge()
    {
        foreach (var tree in quadtrees) tree.Purge();
    }

    /// <summary>
    /// Finds the objects in a view that is given as a rectangle on the ground. Only has an effect if <see cref="Init"/> was called for
    /// <see cref="AABBIntersect"/>.
    /// </summary>
    public override void UpdateQuadtree(Vector2 viewMin, Vector2 viewMax)
    {
        if (intersectProxy is not AABBIntersect view) return;
        Purge();
        activeObjs.Clear();
        view.boundsMin = viewMin;
        view.boundsMax = viewMax;
        // Also search the neighbouring tiles, because their objects may extend into the view.
        var firstTile = Int2.Max(GetCoord(viewMin) - Int2.One, Int2.Zero);
        var lastTile = Int2.Min(GetCoord(viewMax) + Int2.One, size - Int2.One);
        for (var y = firstTile.Y; y <= lastTile.Y; y++)
            for (var x = firstTile.X; x <= lastTile.X; x++)
            {
                var tree = quadtrees[x + y * size.X];
                QuadtreeHelper.TravelQuadtree(tree.rootNode!, activeObjs, view);
            }
    }

    /// <summary>
    /// Finds the objects in the view of a camera, which is given by the planes of its frustum. Only has an effect if <see cref="Init"/> was
    /// called for <see cref="FrustumIntersect"/>.
    /// </summary>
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
        var extents = new Vector2(radius);
        return intersectProxy!.Intersect(position - extents, position + extents) != IntersectResult.Outside;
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
