namespace Trelm.Map;

/// <summary>
/// Identifies one side of a hexagon by a single number, which contains the index of the hexagon (called a face here) and the direction of
/// the side.
/// </summary>
public class DataProxy
{
    const int DirectionBits = 3, DirectionMask = 7;

    public int index;

    public int direction { get => index & DirectionMask; set => index = index & ~DirectionMask | value & DirectionMask; }
    public int faceIdx { get => index >> DirectionBits; set => index = Pack(value, direction); }

    public static int Pack(int fh, int dir) => dir | fh << DirectionBits;

    public static void Unpack(int packed, out int fh, out int dir)
    {
        fh = packed >> DirectionBits;
        dir = packed & DirectionMask;
    }

    public virtual void Load(BinaryReader br, int version) => index = br.ReadInt32();
    public virtual void Save(BinaryWriter bw, int version) => bw.Write(index);
}
