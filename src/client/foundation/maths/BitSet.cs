namespace Trelm.Foundation;

/// <summary>Single bits and bit fields inside a whole number of up to 32 bits; a shift counts modulo 32.</summary>
public static class BitSet
{
    // A short arrives here with its sign extended, so fields that reach past bit 15 read copies of it.
    public static int GetBit(int val, int index) => val >>> index & 1;
    public static int GetBits(int val, int bitmask, int index) => bitmask & val >> index;

    /// <summary>Stores the lowest bit of <paramref name="v"/> and returns the new value.</summary>
    public static T SetBit<T>(ref T val, int index, int v) where T : IBinaryInteger<T> => SetBits(ref val, 1, index, v);

    /// <summary>Stores <paramref name="v"/> in the field that the mask spans at the index and returns the new value.</summary>
    public static T SetBits<T>(ref T val, int bitmask, int index, int v) where T : IBinaryInteger<T> =>
        val = T.CreateTruncating(int.CreateTruncating(val) & ~(bitmask << index) | (bitmask & v) << index);
}
