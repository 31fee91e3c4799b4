namespace Trelm.Map;

/// <summary>A building or a box that waits in the fog.</summary>
[Exposed]
public sealed class AreaFogPoint
{
    public ushort id;

    /// <summary>Its node.</summary>
    public short x, y;

    /// <summary>The scripts know what it means.</summary>
    public int data;

    public Int2 center => new(x, y);

    [NotExposed]
    public void Load(BinaryReader reader) => (id, x, y, data) = (reader.ReadUInt16(), reader.ReadInt16(), reader.ReadInt16(), reader.ReadInt32());

    [NotExposed]
    public void Save(BinaryWriter writer)
    {
        writer.Write(id);
        writer.Write(x);
        writer.Write(y);
        writer.Write(data);
    }
}
