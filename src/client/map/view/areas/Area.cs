using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// The data of a village that is stored with the map. <see cref="AreaInstance"/> holds the state that changes during the game.
/// </summary>
public sealed class Area
{
    /// <summary>Index of the village in <see cref="AreaCollection.areas"/>.</summary>
    public ushort idx;

    /// <summary>Column and row of the node at the centre of the village, in the coordinates of the collection.</summary>
    public short centerX, centerY;

    /// <summary>Number of nodes of the village.</summary>
    public ushort totalCount;

    /// <summary>Number of nodes of the village that units can stand on.</summary>
    public ushort validCount;

    /// <summary>Indices of the neighbouring villages. The villages that a road connects to this one come last.</summary>
    public List<ushort>? neighbours;

    /// <summary>Index in <see cref="neighbours"/> at which the villages with a road to this one begin.</summary>
    public ushort neighboursForPathOffset;

    /// <summary>Mesh of the village's outline. It exists only while the village blinks.</summary>
    public Mesh? mesh;

    /// <summary>Bit field that stores <see cref="isMeshGenerated"/>.</summary>
    public byte runtimeFlags;

    public Int2 center => new(centerX, centerY);

    public int neighbourCount => neighbours?.Count ?? 0;

    /// <summary>
    /// True for a lake or a mountain, which has no node that units can stand on. A territory takes in such an area only by enclosing it.
    /// </summary>
    public bool isObstructed => validCount == 0 && totalCount != 0;

    /// <summary>True when <see cref="mesh"/> is up to date, even if the village has no outline to draw.</summary>
    public bool isMeshGenerated
    {
        get => BitSet.GetBit(runtimeFlags, 1) != 0;
        set => BitSet.SetBit(ref runtimeFlags, 1, value ? 1 : 0);
    }

    /// <summary>Reads a village from the manifest of a map. The road offset is calculated later, when the roads are read.</summary>
    public void Load(BinaryReader reader)
    {
        centerX = reader.ReadInt16();
        centerY = reader.ReadInt16();
        validCount = reader.ReadUInt16();
        totalCount = reader.ReadUInt16();
        var count = reader.ReadByte();
        neighbours = new(count);
        for (var i = 0; i < count; i++) neighbours.Add(reader.ReadUInt16());
    }

    /// <summary>Writes the village to the manifest of a map.</summary>
    public void Save(BinaryWriter writer)
    {
        writer.Write(centerX);
        writer.Write(centerY);
        writer.Write(validCount);
        writer.Write(totalCount);
        writer.WriteCount8(neighbourCount, "neighbours of a village");
        foreach (var neighbour in neighbours ?? []) writer.Write(neighbour);
    }
}
