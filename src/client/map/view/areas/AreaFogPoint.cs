namespace Trelm.Map;

/// <summary>A building or a box that is hidden in the fog of war.</summary>
[Exposed]
public sealed class AreaFogPoint
{
    public ushort id;

    /// <summary>Column and row of the node on which the building or box stands.</summary>
    public short x, y;

    /// <summary>Value whose meaning only the scripts know.</summary>
    public int data;

    public Int2 center => new(x, y);

    [NotExposed]
    public void Load(BinaryReader reader)
    {
        id = reader.ReadUInt16();
        x = reader.ReadInt16();
        y = reader.ReadInt16();
        data = reader.ReadInt32();
    }

    [NotExposed]
    public void Save(BinaryWriter writer)
    {
        writer.Write(id);
        writer.Write(x);
        writer.Write(y);
        writer.Write(data);
    }
}
