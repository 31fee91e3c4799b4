using System.Collections;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Foundation;

public static partial class MiscUtil
{
    /// <summary>
    /// Returns the integers in which a bit array stores its bits, without copying them. Bit i is bit i % 32 of integer i / 32.
    /// </summary>
    public static Span<int> GetBitArrayData(BitArray array)
    {
        var integerCount = (array.Count + 31) / 32;
        return MemoryMarshal.Cast<byte, int>(Storage(array).AsSpan())[..integerCount];
    }

    /// <summary>Casts an object to T. Null stays null, and any other type throws an exception.</summary>
    public static T? CastTo<T>(object? obj) where T : class => (T?)obj;

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_array")]
    static extern ref byte[] Storage(BitArray array);
}
