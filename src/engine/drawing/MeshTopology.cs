namespace Trelm.Engine;

/// <summary>What the indices of a sub-mesh form.</summary>
public enum MeshTopology { Triangles, Lines, Points }
