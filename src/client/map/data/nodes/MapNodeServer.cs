using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A node of a map in the format of the game server.</summary>
public struct MapNodeServer
{
    public int dataPacked;

    public int prosperity
    {
        readonly get => BitSet.GetBits(dataPacked, bitmask: 511, index: 0);
        set => BitSet.SetBits(ref dataPacked, bitmask: 511, index: 0, value);
    }

    public bool isObstructed
    {
        readonly get => BitSet.GetBit(dataPacked, 9) != 0;
        set => BitSet.SetBit(ref dataPacked, 9, value ? 1 : 0);
    }

    public BiomeType biomeType
    {
        readonly get => (BiomeType)BitSet.GetBits(dataPacked, bitmask: 15, index: 10);
        set => BitSet.SetBits(ref dataPacked, bitmask: 15, index: 10, (int)value);
    }

    public TerrainType terrainType
    {
        readonly get => (TerrainType)BitSet.GetBits(dataPacked, bitmask: 15, index: 14);
        set => BitSet.SetBits(ref dataPacked, bitmask: 15, index: 14, (int)value);
    }

    public override readonly string ToString() =>
        $"Prosperity: {prosperity}\n IsObstructed: {isObstructed}\n BiomeType: {biomeType}\n TerrainType: {terrainType}\n";
}
