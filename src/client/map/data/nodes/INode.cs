using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// A node of a map, as its sector manager keeps it. It is a struct, so callers get a copy and have to write changes back with SetNode.
/// </summary>
public interface INode<T> : IReset where T : struct, INode<T>
{
    /// <summary>Value that stands for nodes that are outside the map or not loaded.</summary>
    static abstract T Invalid { get; }

    /// <summary>Expected size of a saved node in bytes, from which the size of buffers is computed.</summary>
    static abstract int SerializeSizeBytes { get; }

    bool isValid { get; set; }

    void Copy(in T rhs);
    void Load(BinaryReader br, int version, SectorManager manager);
    void Save(BinaryWriter bw, int version, SectorManager manager);
}
