namespace Trelm.Map;

/// <summary>A place on the map that railways and highways run through.</summary>
public sealed class AreaPoint
{
    public ushort id;

    /// <summary>Column and row of the node at the centre of the place.</summary>
    public short centerX, centerY;
    public byte areaType;

    public Int2 center => new(centerX, centerY);

    public void Load(BinaryReader reader)
    {
        id = reader.ReadUInt16();
        centerX = reader.ReadInt16();
        centerY = reader.ReadInt16();
        areaType = reader.ReadByte();
    }

    public void Save(BinaryWriter writer)
    {
        writer.Write(id);
        writer.Write(centerX);
        writer.Write(centerY);
        writer.Write(areaType);
    }
}
