namespace Trelm.Engine;

/// <summary>Where a sub-mesh lies among the indices.</summary>
readonly record struct MeshPart(int First, int Count, MeshTopology Topology);
