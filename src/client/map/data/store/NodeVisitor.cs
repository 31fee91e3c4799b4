namespace Trelm.Map;

/// <summary>Gets the nodes of a walk over a map one by one.</summary>
/// <param name="coord">Its place in the map.</param>
public delegate void NodeVisitor<T>(Int2 coord, in T node) where T : struct, INode<T>;
