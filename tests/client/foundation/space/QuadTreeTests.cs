using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class QuadTreeTests : IDisposable
{
    readonly QuadTree<string> tree = new(Vector2.Zero, initExtend: 4096f, minNodeSize: 1f, minHeight: -1f, maxHeight: 1f);

    public void Dispose() => tree.Dispose();

    /// <summary>
    /// Returns half the width of the square of the node that holds an element. The bounds of a node are twice as wide as its square,
    /// because elements can extend beyond the square.
    /// </summary>
    static float Extend(QTElement element) => element.m_currentNode!.bounds.Extents.X / 2f;

    /// <summary>
    /// The square of the root extends 4096 to each side, and that of each level below it half as much, down to 1. An element belongs to the
    /// smallest node that extends at least as far as the element's radius.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 1f)]
    [InlineData(3000f, 4096f)]
    [InlineData(1000f, 1024f)]
    [InlineData(1024f, 1024f)]
    public void The_radius_of_an_object_sets_the_size_of_its_node(float radius, float extend) =>
        Assert.Equal(extend, Extend(tree.AddObject("x", new(10, 20), radius)!));

    [Fact]
    public void A_moved_element_changes_its_node_until_it_leaves_the_tree()
    {
        var element = tree.AddObject("unit", new(10.2f, 10.2f), 1f)!;
        var node = element.m_currentNode;
        // A short way stays inside the node.
        Assert.True(element.UpdatePosition(new(10.5f, 10.5f)));
        Assert.Same(node, element.m_currentNode);

        // The tree reaches 4096 to each side. This position is exactly on its edge, which belongs to the tree.
        Assert.True(element.UpdatePosition(new(-3000, 4096)));
        Assert.NotSame(node, element.m_currentNode);
        Assert.Equal(0, node!.objectCount);
        Assert.Equal("unit", element.m_currentNode!.GetObject<string>(0));
        Assert.True(element.m_currentNode.bounds.Contains(new(-3000, 0, 4096)));

        // This position is outside of the tree.
        Assert.False(element.UpdatePosition(new(0, 4097)));
        Assert.Same(element, QTElement.Get());      // The element was released to the pool.

        // All nodes below the root are empty now.
        tree.Purge();
        Assert.False(tree.rootNode!.hasChildren);
    }

    [Fact]
    public void Objects_outside_the_tree_or_too_large_for_it_have_no_node()
    {
        // The tree reaches 4096 to each side.
        Assert.Null(tree.AddObject("far", new(5000, 0), 1f));
        Assert.Null(tree.AddObject("wide", Vector2.Zero, 5000f));

        var element = tree.AddObject("grows", new(10, 10), 1f)!;
        // An element that has become too large has no node, but is not released to the pool.
        element.UpdatePosition(new(10, 10), 5000f);
        Assert.Null(element.m_currentNode);
        Assert.NotSame(element, QTElement.Get());
        tree.RemoveElement(element);

        // This element becomes too large for the tree without a call of UpdatePosition. Its next move then removes it from the tree, which
        // is why the result is false.
        var enlarged = tree.AddObject("enlarged", new(10, 10), 1f)!;
        enlarged.m_radius = 5000f;
        Assert.False(enlarged.UpdatePosition(new(10, 10)));
    }

    [Fact]
    public void A_point_between_two_nodes_belongs_to_the_one_with_the_lower_coordinate()
    {
        // With this radius, the objects belong to the four children of the root. Their order is (-x, -z), (+x, -z), (-x, +z), (+x, +z).
        var element = tree.AddObject("x", Vector2.Zero, 2000f)!;
        Assert.Same(tree.rootNode!.GetChild(0), element.m_currentNode);
        Assert.Same(tree.rootNode.GetChild(3), tree.AddObject("y", new(1, 1), 2000f)!.m_currentNode);
        Assert.Same(tree.rootNode.GetChild(1), tree.AddObject("z", new(1, 0), 2000f)!.m_currentNode);
    }
}
