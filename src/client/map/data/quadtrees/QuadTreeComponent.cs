using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Component of a camera that finds visible objects with a single quadtree for the whole world.</summary>
public sealed class QuadTreeComponent : Component
{
    /// <summary>Half of the side of the square on the ground that the quadtree covers.</summary>
    const float HalfWorld = 4096f;

    /// <summary>Greatest height of the objects in the quadtree.</summary>
    const float MaxHeight = 6f;

    /// <summary>Not filled so far, so <see cref="GetVisibleList{T}()"/> finds no objects.</summary>
    readonly List<EngineObject> m_visibleObjects = [];
    Camera? m_camera;

    /// <summary>The quadtree of the world. It is created when it is first needed and never removed.</summary>
    public static QuadTree<EngineObject>? quadTree { get; private set; }

    public static void InitWorldQuadTree() => quadTree ??= new(Vector2.Zero, HalfWorld, minNodeSize: 1f, -MaxHeight, MaxHeight);

    /// <summary>Adds the objects of a quadtree node and its children to the list, except for nodes that are out of view.</summary>
    public static void GatherVisibleObjectsRecursive(Plane[] planes, QTNode node, List<EngineObject> list)
    {
        if (Utilities.TestPlanesAABBInternalFast(planes, node.bounds) == Utilities.TestPlanesResults.Outside) return;

        // This node is in view, so add all of its objects without testing each of them.
        FrustumIntersect? noTest = null;
        QuadtreeHelper.CollectNode(node, list, noTest, recursively: false);
        if (!node.hasChildren) return;
        for (var i = 0; i < 4; i++) GatherVisibleObjectsRecursive(planes, node.GetChild(i)!, list);
    }

    /// <summary>Adds the visible objects of a type to the list.</summary>
    public void GetVisibleList<T>(List<T> list) where T : EngineObject => list.AddRange(m_visibleObjects.OfType<T>());

    public List<T> GetVisibleList<T>() where T : EngineObject => [.. m_visibleObjects.OfType<T>()];

    protected override void OnCreated()
    {
        InitWorldQuadTree();
        m_camera = Get<Camera>();
    }
}
