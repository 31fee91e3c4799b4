using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Searches quadtrees for the objects in view.</summary>
public static class QuadtreeHelper
{
    /// <summary>Tests whether the square around a circle on the ground is in view.</summary>
    public static IntersectResult Intersect<P>(P proxy, Vector2 position, float radius) where P : IIntersectProxy
    {
        var min = new Vector3(position.X - radius, 0f, position.Y - radius);
        var max = new Vector3(position.X + radius, 0f, position.Y + radius);
        return proxy.Intersect(min, max);
    }

    /// <summary>Adds the objects of a node to the list.</summary>
    /// <param name="proxy">Test for the view. Objects that are out of view are not added. If it is null, all objects are added.</param>
    public static void CollectNode<T, P>(QTNode node, List<T> list, P? proxy, bool recursively)
        where T : class where P : class, IIntersectProxy
    {
        for (var i = 0; i < node.objectCount; i++)
        {
            var element = node.GetElement(i);
            if (element.GetObject<T>() is not { } obj) continue;
            var isInView = proxy is null || Intersect(proxy, element.m_position, element.m_radius) != IntersectResult.Outside;
            if (isInView) list.Add(obj);
        }
        if (!recursively || !node.hasChildren) return;
        for (var i = 0; i < 4; i++) CollectNode(node.GetChild(i)!, list, proxy, recursively);
    }

    /// <summary>
    /// Adds the objects in view to the list. If a square of the quadtree is completely in view, its objects are added without further
    /// tests.
    /// </summary>
    public static void TravelQuadtree<T, P>(QTNode node, List<T> list, P proxy) where T : class where P : class, IIntersectProxy
    {
        switch (proxy.Intersect(node.bounds.Min, node.bounds.Max))
        {
            case IntersectResult.Inside:
                CollectNode(node, list, (P?)null, recursively: true);
                break;
            case IntersectResult.Intersect:
                CollectNode(node, list, proxy, recursively: false);
                if (!node.hasChildren) break;
                for (var i = 0; i < 4; i++) TravelQuadtree(node.GetChild(i)!, list, proxy);
                break;
        }
    }

    /// <summary>
    /// Returns true when a position on the ground is within the bounds of a quadtree node. The bounds are larger than the node's square, so
    /// that they contain all of its objects.
    /// </summary>
    public static bool Contains(QTNode node, Vector2 point)
    {
        var isInX = point.X >= node.bounds.Min.X && point.X <= node.bounds.Max.X;
        var isInZ = point.Y >= node.bounds.Min.Z && point.Y <= node.bounds.Max.Z;
        return isInX && isInZ;
    }
}
