namespace Trelm.Map;

/// <summary>Divides a map into tiles, each with its own quadtree, to find the objects in view.</summary>
public abstract class TiledQuadTree : IDisposable
{
    public Vector2 worldOrigin, tileSize;

    /// <summary>Number of tile columns and rows.</summary>
    public Int2 size;

    /// <summary>Tests whether something is in view.</summary>
    public IIntersectProxy? intersectProxy;

    /// <summary>Divides the map into tiles.</summary>
    /// <typeparam name="P">
    /// Form of the view: <see cref="AABBIntersect"/> for a rectangle on the ground, <see cref="FrustumIntersect"/> for the view of a
    /// camera.
    /// </typeparam>
    /// <param name="minSize">Squares of a quadtree are divided until the distance from their centre to their sides is at most this.</param>
    public virtual void Init<P>(Vector2 worldOrigin, Vector2 worldSize, Vector2 tileSize, float minSize) where P : IIntersectProxy, new()
    {
        this.worldOrigin = worldOrigin;
        this.tileSize = tileSize;
        size = new((int)MathF.Ceiling(worldSize.X / tileSize.X), (int)MathF.Ceiling(worldSize.Y / tileSize.Y));
        intersectProxy = new P();
    }

    /// <summary>Returns the index of a tile, or -1 outside the map.</summary>
    public int GetIndex(int x, int y) => (uint)x < (uint)size.X && (uint)y < (uint)size.Y ? x + y * size.X : -1;

    public Int2 GetCoord(int index) => new(index % size.X, index / size.X);

    /// <summary>Returns the tile at a position. It may lie outside the map.</summary>
    public Int2 GetCoord(Vector2 position)
    {
        var positionInTiles = (position - worldOrigin) / tileSize;
        return new((int)MathF.Floor(positionInTiles.X), (int)MathF.Floor(positionInTiles.Y));
    }

    /// <summary>Returns the position of a tile's centre.</summary>
    public Vector2 GetPosition(int x, int y) => worldOrigin + new Vector2(x + 0.5f, y + 0.5f) * tileSize;

    /// <inheritdoc cref="GetPosition(int, int)"/>
    public Vector2 GetPosition(int index)
    {
        var (x, y) = GetCoord(index);
        return GetPosition(x, y);
    }

    /// <summary>Finds the objects in a view that is given as a rectangle on the ground.</summary>
    public abstract void UpdateQuadtree(Vector2 viewMin, Vector2 viewMax);

    /// <summary>Finds the objects in the view of a camera, which is given by the planes of its frustum.</summary>
    public abstract void UpdateQuadtree(Plane[] planes);

    /// <summary>Returns true when a circle on the ground is at least partly in the view of the last update.</summary>
    public abstract bool Intersect(Vector2 position, float radius);

    public abstract void DrawGizmos(Vector2 center);
    public abstract void Dispose();
}
