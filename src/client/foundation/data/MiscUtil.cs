using System.Collections;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Foundation;

public static partial class MiscUtil
{
    /// <summary>The words behind a bit array, not a copy: bit i is bit i % 32 of word i / 32.</summary>
    public static Span<int> GetBitArrayData(BitArray array) => MemoryMarshal.Cast<byte, int>(Storage(array).AsSpan())[..((array.Count + 31) / 32)];

    /// <summary>The object as a T; null stays null, any other type fails.</summary>
    public static T? CastTo<T>(object? obj) where T : class => (T?)obj;

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_array")]
    static extern ref byte[] Storage(BitArray array);
}
