using System.Runtime.InteropServices;

namespace Trelm.Foundation;

/// <summary>
/// Calculations with integers, hashes, packed coordinates, shapes and splines. The world map depends on their exact results.
/// </summary>
public static partial class MathUtils
{
    public const float SQRT_3 = 1.7320508f;

    /// <summary>The golden ratio as a fraction of 2^32. Adding this number spreads the bits of a hash.</summary>
    const long GoldenRatio = 0x9E3779B9;

    /// <summary>Returns the largest power of two that is not above n, or 0 if n is not positive.</summary>
    public static int FloorPowerOf2(int n) => n <= 0 ? 0 : 1 << BitOperations.Log2((uint)n);

    /// <summary>
    /// Returns the smallest power of two that is not below n, or 0 if n is not positive. Overflows to the lowest integer if n is above
    /// 2^30.
    /// </summary>
    public static int CeilPowerOf2(int n) => n <= 0 ? 0 : (int)BitOperations.RoundUpToPowerOf2((uint)n);

    /// <summary>Rounds n up to a multiple of b. Returns 0 if b is 0.</summary>
    public static int CeilOf(int n, int b)
    {
        if (b == 0) return 0;
        var (quotient, rest) = Math.DivRem(n, b);
        return b * (rest > 0 ? quotient + 1 : quotient);
    }

    /// <summary>Returns the number of bits that n needs: 1 for 0 and 1, and 32 for a negative number.</summary>
    public static int IndexPowerOf2(int n) => BitOperations.Log2((uint)n) + 1;

    /// <summary>Returns a number in which only one bit is set. Bits are counted from 1, so the results are 1, 2, 4, 8 and so on.</summary>
    public static int Bitmask(int bits) => 1 << (bits - 1);

    /// <summary>Returns the djb2 hash of a text.</summary>
    public static uint HashDJB(string str)
    {
        var hash = 5381u;
        foreach (var c in str) hash = hash * 33 + c;
        return hash;
    }

    /// <summary>Returns the BKDR hash of a text.</summary>
    public static uint HashBKDR(string str)
    {
        var hash = 0u;
        foreach (var c in str) hash = hash * 13131 + c;
        return hash;
    }

    /// <summary>Mixes a number into a hash.</summary>
    public static void HashCombine(ref long seed, int v) => seed ^= (seed << 6) + v + (seed >> 2) + GoldenRatio;

    /// <summary>Returns a hash of two numbers.</summary>
    public static long HashCombine(int x, int y)
    {
        var seed = 0L;
        HashCombine(ref seed, x);
        HashCombine(ref seed, y);
        return seed;
    }

    /// <summary>Returns a hash of two numbers that is fast to calculate. Different pairs can have the same hash.</summary>
    public static int HashCombineSimple(int x, int y) => x * 31 + y + 16337;

    /// <summary>Returns a hash of two numbers. It is different for each pair if both numbers are from 0 to 65535.</summary>
    public static long HashCombineBit(int x, int y) => (x << 16) + y;

    /// <summary>Packs the coordinates of a cell into one integer, with x in the lower 16 bits and y in the upper ones.</summary>
    public static int IndexFromOffset(int x, int y) => (y << 16) | (x & 0xFFFF);

    /// <summary>Unpacks the coordinates of a cell. Both are from 0 to 65535, even if they were negative when they were packed.</summary>
    public static void IndexToOffset(int idx, out int x, out int y)
    {
        x = idx & 0xFFFF;
        y = idx >>> 16;
    }

    public static Vector2 IndexToOffset(int idx)
    {
        IndexToOffset(idx, out var x, out var y);
        return new(x, y);
    }

    /// <summary>Returns true when two numbers differ by at most <paramref name="ep"/>.</summary>
    public static bool Equal(float a, float b, float ep) => MathF.Abs(a - b) <= ep;
    public static bool Equal(Vector3 a, Vector3 b, float ep) => Equal(a.X, b.X, ep) && Equal(a.Y, b.Y, ep) && Equal(a.Z, b.Z, ep);
    public static bool Equal(Int2 a, Int2 b) => a == b;

    /// <summary>Rounds all components. A value halfway between two integers goes to the even one.</summary>
    public static Vector4 RoundToInt(Vector4 v) => new(MathF.Round(v.X), MathF.Round(v.Y), MathF.Round(v.Z), MathF.Round(v.W));

    /// <summary>
    /// Searches a sorted range and returns whether it contains the value. <paramref name="outIndex"/> is the index of an equal element, or
    /// else the index at which to insert the value.
    /// </summary>
    /// <remarks>
    /// The first and the last element of the range are checked before all others. This matters only if several elements are equal to the
    /// value, because the search returns the first one that it finds.
    /// </remarks>
    public static bool BinarySearch<T>(List<T> array, int index, int length, T val, Comparison<T> comparer, out int outIndex) =>
        Search(CollectionsMarshal.AsSpan(array), index, length, val, comparer, out outIndex);

    /// <inheritdoc cref="BinarySearch{T}(List{T}, int, int, T, Comparison{T}, out int)"/>
    public static bool BinarySearch<T>(T[] array, int index, int length, T val, Comparison<T> comparer, out int outIndex) =>
        Search(array, index, length, val, comparer, out outIndex);

    /// <summary>Does the work of both versions of <see cref="BinarySearch{T}(List{T}, int, int, T, Comparison{T}, out int)"/>.</summary>
    static bool Search<T>(ReadOnlySpan<T> sorted, int index, int length, T val, Comparison<T> comparer, out int outIndex)
    {
        // For an empty range, outIndex is 0 and not the start of the range.
        outIndex = 0;
        if (length == 0) return false;

        // Compare with both ends first. The value may be equal to one of them, or belong before or after the whole range.
        outIndex = index;
        var order = comparer(val, sorted[index]);
        if (order <= 0) return order == 0;

        var last = index + length - 1;
        order = comparer(val, sorted[last]);
        outIndex = order > 0 ? last + 1 : last;
        if (order >= 0) return order == 0;

        var low = index + 1;
        var high = last - 1;
        while (low <= high)
        {
            outIndex = (low + high) / 2;
            order = comparer(val, sorted[outIndex]);
            if (order == 0) return true;
            if (order > 0) low = outIndex + 1;
            else high = outIndex - 1;
        }
        outIndex = low;
        return false;
    }
}
