namespace Trelm.Engine;

/// <summary>The range of indices that belongs to a sub-mesh.</summary>
readonly record struct MeshPart(int First, int Count, MeshTopology Topology);
