namespace Trelm.Engine;

/// <summary>The shapes that the indices of a sub-mesh form.</summary>
public enum MeshTopology { Triangles, Lines, Points }
