namespace Trelm.Foundation;

/// <summary>The members of a quadtree that its nodes use.</summary>
public interface IQuadTree
{
    /// <summary>Nodes of this size, or smaller ones, are not divided. The size is half the width of a node's square.</summary>
    float minNodeSize { get; }

    QTNode CreateNode(QTNode? parent, Vector2 center, float extend);
}
