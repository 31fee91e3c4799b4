namespace Trelm.Map;

/// <summary>Packs a side of a node, or the two villages that a road connects, into a single number.</summary>
public static class AreaHelper
{
    /// <summary>Packs the side of a node that faces its neighbour in the given direction.</summary>
    public static int PackData(int node, int dir) => (node & 0xFFFFFF) << 4 | dir & 0xF;

    /// <summary>Returns the node and the direction of a side that <see cref="PackData"/> has packed.</summary>
    public static void UnpackData(int packed, out int node, out int dir) => (node, dir) = (packed >> 4 & 0xFFFFFF, packed & 0xF);

    /// <summary>Packs the two villages that a road connects. The order matters: swapping them gives another key.</summary>
    public static int ComposePathKey(int from, int to) => from << 16 | to & 0xFFFF;

    /// <summary>Returns the two villages of a key from <see cref="ComposePathKey"/>.</summary>
    public static void DecomposePathKey(int key, out int from, out int to) => (from, to) = (key >>> 16, key & 0xFFFF);
}
