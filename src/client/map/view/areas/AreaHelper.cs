namespace Trelm.Map;

/// <summary>Packs the sides of nodes and the ends of roads into numbers.</summary>
public static class AreaHelper
{
    /// <summary>The side of a node that faces its neighbour in a direction.</summary>
    public static int PackData(int node, int dir) => (node & 0xFFFFFF) << 4 | dir & 0xF;

    public static void UnpackData(int packed, out int node, out int dir) => (node, dir) = (packed >> 4 & 0xFFFFFF, packed & 0xF);

    public static int ComposePathKey(int from, int to) => from << 16 | to & 0xFFFF;
    public static void DecomposePathKey(int key, out int from, out int to) => (from, to) = (key >>> 16, key & 0xFFFF);
}
