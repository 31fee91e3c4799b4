namespace Trelm.Map;

/// <summary>Callback that receives the nodes of an area one by one.</summary>
/// <param name="coord">Position of the node in the map.</param>
public delegate void NodeVisitor<T>(Int2 coord, in T node) where T : struct, INode<T>;
