using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A river, given by the hexagon corners along which it flows.</summary>
public sealed class MapEdgeChainProxy(List<int>? chain)
{
    /// <summary>Appearance of a river's end.</summary>
    public enum PointDrawType { None, Origin, Cross, Ocean }

    /// <summary>Ids of the corners in the mesh of the map tools, in the order in which the river passes them.</summary>
    List<int>? chain = chain;

    /// <summary>Bit field that stores the appearance of both ends, <see cref="hasDir"/> and <see cref="isClosed"/>.</summary>
    byte chainProperty;

    public MapEdgeChainProxy() : this(null) { }

    public List<int>? data => chain;
    public int Count => chain?.Count ?? 0;

    public int this[int i]
    {
        get => chain![i];
        set => chain![i] = value;
    }

    public bool hasDir { get => BitSet.GetBit(chainProperty, 0) != 0; set => BitSet.SetBit(ref chainProperty, 0, value ? 1 : 0); }

    public PointDrawType startDrawType
    {
        get => (PointDrawType)BitSet.GetBits(chainProperty, bitmask: 3, index: 1);
        set => BitSet.SetBits(ref chainProperty, bitmask: 3, index: 1, (int)value);
    }

    public PointDrawType endDrawType
    {
        get => (PointDrawType)BitSet.GetBits(chainProperty, bitmask: 3, index: 3);
        set => BitSet.SetBits(ref chainProperty, bitmask: 3, index: 3, (int)value);
    }

    public bool isClosed { get => BitSet.GetBit(chainProperty, 5) != 0; set => BitSet.SetBit(ref chainProperty, 5, value ? 1 : 0); }

    public void Add(int vertexHandle) => (chain ??= []).Add(vertexHandle);

    public void Save(BinaryWriter bw, int version)
    {
        bw.Write(chainProperty);
        bw.Write(Count);
        for (var i = 0; i < Count; i++) bw.Write(chain![i]);
    }

    /// <summary>Reads the properties of the river and its corners.</summary>
    public void Load(BinaryReader br, int version)
    {
        chainProperty = br.ReadByte();
        var count = br.ReadInt32();
        if (count < 0) throw new InvalidDataException($"A river can't have {count} corners.");
        // Let the list grow while reading instead of reserving memory for the count. If the count is damaged, reading fails at the end of
        // the file before it uses up the memory.
        chain = [];
        for (var i = 0; i < count; i++) chain.Add(br.ReadInt32());
    }
}
