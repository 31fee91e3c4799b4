using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Walks loose quadtrees and gathers what lies in view.</summary>
public static class QuadtreeHelper
{
    /// <summary>How the square around a circle on the ground lies to the view.</summary>
    public static IntersectResult Intersect<P>(P proxy, Vector2 position, float radius) where P : IIntersectProxy =>
        proxy.Intersect(new(position.X - radius, 0f, position.Y - radius), new Vector3(position.X + radius, 0f, position.Y + radius));

    /// <summary>Adds the objects of a node to the list.</summary>
    /// <param name="proxy">Leaves out those that don't lie in its view; null for all.</param>
    public static void CollectNode<T, P>(QTNode node, List<T> list, P? proxy, bool recursively) where T : class where P : class, IIntersectProxy
    {
        for (var i = 0; i < node.objectCount; i++)
        {
            var element = node.GetElement(i);
            if (element.GetObject<T>() is { } found && (proxy is null || Intersect(proxy, element.m_position, element.m_radius) != IntersectResult.Outside)) list.Add(found);
        }
        if (!recursively || !node.hasChildren) return;
        for (var i = 0; i < 4; i++) CollectNode(node.GetChild(i)!, list, proxy, recursively);
    }

    /// <summary>Adds the objects in view to the list; squares that lie in it whole are taken whole.</summary>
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

    /// <summary>Whether a point of the ground lies in the part that the node's objects may reach.</summary>
    public static bool Contains(QTNode node, Vector2 point) =>
        point.X >= node.bounds.Min.X && point.X <= node.bounds.Max.X && point.Y >= node.bounds.Min.Z && point.Y <= node.bounds.Max.Z;
}
