namespace Trelm.Map;

/// <summary>Cuts a map into tiles, each of which gets a quadtree of its own.</summary>
public abstract class TiledQuadTree : IDisposable
{
    public Vector2 worldOrigin, tileSize;

    /// <summary>Columns and rows.</summary>
    public Int2 size;

    /// <summary>Tells what is in view.</summary>
    public IIntersectProxy? intersectProxy;

    /// <typeparam name="P">How the view is given.</typeparam>
    /// <param name="minSize">Squares of this size are not divided.</param>
    public virtual void Init<P>(Vector2 worldOrigin, Vector2 worldSize, Vector2 tileSize, float minSize) where P : IIntersectProxy, new()
    {
        (this.worldOrigin, this.tileSize) = (worldOrigin, tileSize);
        size = new((int)MathF.Ceiling(worldSize.X / tileSize.X), (int)MathF.Ceiling(worldSize.Y / tileSize.Y));
        intersectProxy = new P();
    }

    /// <summary>-1 outside the map.</summary>
    public int GetIndex(int x, int y) => (uint)x < (uint)size.X && (uint)y < (uint)size.Y ? x + y * size.X : -1;

    public Int2 GetCoord(int index) => new(index % size.X, index / size.X);

    /// <summary>The tile under a point; it may lie outside the map.</summary>
    public Int2 GetCoord(Vector2 position)
    {
        var place = (position - worldOrigin) / tileSize;
        return new((int)MathF.Floor(place.X), (int)MathF.Floor(place.Y));
    }

    /// <summary>The middle of a tile.</summary>
    public Vector2 GetPosition(int x, int y) => worldOrigin + new Vector2(x + 0.5f, y + 0.5f) * tileSize;

    /// <inheritdoc cref="GetPosition(int, int)"/>
    public Vector2 GetPosition(int index)
    {
        var (x, y) = GetCoord(index);
        return GetPosition(x, y);
    }

    /// <summary>Finds what lies in a part of the ground.</summary>
    public abstract void UpdateQuadtree(Vector2 viewMin, Vector2 viewMax);

    /// <summary>Finds what a camera sees.</summary>
    public abstract void UpdateQuadtree(Plane[] planes);

    /// <summary>Whether a circle lies in the view of the last update.</summary>
    public abstract bool Intersect(Vector2 position, float radius);

    public abstract void DrawGizmos(Vector2 center);
    public abstract void Dispose();
}
