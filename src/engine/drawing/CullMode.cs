namespace Trelm.Engine;

/// <summary>The side of triangles that is not drawn.</summary>
public enum CullMode : byte { Off, Front, Back }
