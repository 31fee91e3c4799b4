using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A village as the map has it.</summary>
public sealed class Area
{
    /// <summary>Its place in the map's list.</summary>
    public ushort idx;

    /// <summary>Its middle, as a node of the collection.</summary>
    public short centerX, centerY;

    /// <summary>Its nodes, and those that somebody could stand on.</summary>
    public ushort totalCount, validCount;

    /// <summary>The villages around it; those that a road leads to stand last.</summary>
    public List<ushort>? neighbours;

    /// <summary>Where in <see cref="neighbours"/> the roads begin.</summary>
    public ushort neighboursForPathOffset;

    /// <summary>Its outline, while somebody shows it.</summary>
    public Mesh? mesh;

    public byte runtimeFlags;

    public Int2 center => new(centerX, centerY);
    public int neighbourCount => neighbours?.Count ?? 0;

    /// <summary>A lake or a mountain: it joins a territory only by being enclosed.</summary>
    public bool isObstructed => validCount == 0 && totalCount != 0;

    public bool isMeshGenerated { get => BitSet.GetBit(runtimeFlags, 1) != 0; set => BitSet.SetBit(ref runtimeFlags, 1, value ? 1 : 0); }

    public void Load(BinaryReader reader)
    {
        (centerX, centerY, validCount, totalCount) = (reader.ReadInt16(), reader.ReadInt16(), reader.ReadUInt16(), reader.ReadUInt16());
        neighbours = new(reader.ReadByte());
        for (var i = neighbours.Capacity; i > 0; i--) neighbours.Add(reader.ReadUInt16());
    }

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
