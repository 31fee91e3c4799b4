namespace Trelm.Engine;

/// <summary>What the indices of a mesh part make.</summary>
public enum MeshTopology { Triangles, Lines, Points }
