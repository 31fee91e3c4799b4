namespace Trelm.Foundation;

/// <summary>What a node needs of its tree.</summary>
public interface IQuadTree
{
    /// <summary>Nodes of this extend, or below it, are not divided.</summary>
    float minNodeSize { get; }

    QTNode CreateNode(QTNode? parent, Vector2 center, float extend);
}
