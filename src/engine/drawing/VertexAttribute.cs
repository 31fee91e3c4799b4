namespace Trelm.Engine;

/// <summary>
/// The kinds of vertex data that a mesh can have. The values are also the locations of the attributes in shaders. Count is the number of
/// kinds.
/// </summary>
enum VertexAttribute { Position, Normal, Tangent, Color, Uv0, Uv1, Bones, Weights, Count }
