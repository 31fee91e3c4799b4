namespace Trelm.Foundation;

/// <summary>
/// Reads and writes single bits and bit fields of integers with up to 32 bits. Only the lowest five bits of an index count.
/// </summary>
public static class BitSet
{
    /// <summary>Reads one bit.</summary>
    public static int GetBit(int val, int index) => (val >>> index) & 1;

    /// <summary>Reads the bit field that starts at the index and is as wide as the mask.</summary>
    /// <remarks>
    /// A 16-bit value is extended to 32 bits, and the new bits are copies of its sign bit. A field that reaches beyond bit 15 therefore
    /// contains such copies.
    /// </remarks>
    public static int GetBits(int val, int bitmask, int index) => bitmask & (val >> index);

    /// <summary>Sets one bit to the lowest bit of <paramref name="v"/>, and returns the changed value.</summary>
    public static T SetBit<T>(ref T val, int index, int v) where T : IBinaryInteger<T> => SetBits(ref val, 1, index, v);

    /// <summary>
    /// Writes <paramref name="v"/> to the bit field that starts at the index and is as wide as the mask. Returns the changed value.
    /// </summary>
    public static T SetBits<T>(ref T val, int bitmask, int index, int v) where T : IBinaryInteger<T>
    {
        var otherBits = int.CreateTruncating(val) & ~(bitmask << index);
        var newBits = (bitmask & v) << index;
        val = T.CreateTruncating(otherBits | newBits);
        return val;
    }
}
