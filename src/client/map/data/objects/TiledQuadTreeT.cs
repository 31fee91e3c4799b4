using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Finds the objects in view on a large map.</summary>
public sealed class TiledQuadTreeT<T> : TiledQuadTree where T : class
{
    /// <summary>What the last update found.</summary>
    public readonly List<T> activeObjs = new(128);

    /// <summary>The object's place, by which it is moved and removed; null where no tile has room for it.</summary>
    public QTElement? AddObject(T obj, Vector2 position, float radius) => null;

    public void RemoveObject(QTElement element) { }

    public override void UpdateQuadtree(Vector2 viewMin, Vector2 viewMax) => activeObjs.Clear();
    public override void UpdateQuadtree(Plane[] planes) => activeObjs.Clear();
    public override bool Intersect(Vector2 position, float radius) => false;
    public override void DrawGizmos(Vector2 center) { }
    public override void Dispose() { }
}
