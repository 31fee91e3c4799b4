namespace Trelm.Engine;

/// <summary>Which faces of triangles are left out.</summary>
public enum CullMode : byte { Off, Front, Back }
