namespace Trelm.Engine;

/// <summary>The kinds of vertex data a mesh can have, in the order of their places in the shader.</summary>
enum VertexAttribute { Position, Normal, Tangent, Color, Uv0, Uv1, Bones, Weights, Count }
