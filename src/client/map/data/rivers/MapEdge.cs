namespace Trelm.Map;

/// <summary>An edge between two hexagons in the map editor, with a flag for rivers.</summary>
public sealed class MapEdge : DataProxy
{
    const int RiverBit = 1;

    public int packedData;

    public bool isRiver
    {
        get => (packedData & RiverBit) != 0;
        set => packedData = value ? packedData | RiverBit : packedData & ~RiverBit;
    }

    public override void Load(BinaryReader br, int version)
    {
        base.Load(br, version);
        packedData = br.ReadInt32();
    }

    public override void Save(BinaryWriter bw, int version)
    {
        base.Save(bw, version);
        bw.Write(packedData);
    }
}
