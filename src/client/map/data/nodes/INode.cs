using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A node as a map's store keeps it: a value, of which everybody gets a copy.</summary>
public interface INode<T> : IReset where T : struct, INode<T>
{
    /// <summary>Stands for nodes that are outside the map or not loaded.</summary>
    static abstract T Invalid { get; }

    /// <summary>The bytes that a node is expected to take at most; buffers are sized by it.</summary>
    static abstract int SerializeSizeBytes { get; }

    bool isValid { get; set; }

    void Copy(in T rhs);
    void Load(BinaryReader br, int version, SectorManager manager);
    void Save(BinaryWriter bw, int version, SectorManager manager);
}
