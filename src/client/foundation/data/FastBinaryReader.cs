using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Trelm.Foundation;

/// <summary>A binary reader that takes little-endian values directly from a byte array, which is faster than reading a stream.</summary>
/// <remarks>
/// Do not read 64-bit numbers, decimals or texts with it. They still come from the stream of the base class, which has a position of its
/// own.
/// </remarks>
public sealed class FastBinaryReader(byte[] buffer, int len) : BinaryReader(new MemoryStream(buffer, 0, len))
{
    byte[] data = buffer;

    /// <summary>Index of the next byte to read.</summary>
    public int position;

    /// <summary>
    /// Number of valid bytes in the array. Nothing behind them is read, because a shared array still holds older data there.
    /// </summary>
    public int length { get; private set; } = len;

    /// <summary>Continues with the start of another array, so that one reader can be used many times.</summary>
    public void Restart(byte[] buffer, int len)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(len, buffer.Length);
        data = buffer;
        length = len;
        position = 0;
    }

    public override bool ReadBoolean() => Take(1)[0] != 0;
    public override byte ReadByte() => Take(1)[0];
    public override sbyte ReadSByte() => (sbyte)Take(1)[0];

    /// <summary>Reads one byte as a character code, without decoding text.</summary>
    public override char ReadChar() => (char)Take(1)[0];

    public override short ReadInt16() => BinaryPrimitives.ReadInt16LittleEndian(Take(2));
    public override ushort ReadUInt16() => BinaryPrimitives.ReadUInt16LittleEndian(Take(2));
    public override int ReadInt32() => BinaryPrimitives.ReadInt32LittleEndian(Take(4));
    public override uint ReadUInt32() => BinaryPrimitives.ReadUInt32LittleEndian(Take(4));
    public override float ReadSingle() => BinaryPrimitives.ReadSingleLittleEndian(Take(4));

    public override byte[] ReadBytes(int count)
    {
        var bytes = data.AsSpan(0, length).Slice(position, count).ToArray();
        position += count;
        return bytes;
    }

    /// <summary>Reads several 16-bit numbers at once.</summary>
    public ushort[] ReadUInt16s(int count)
    {
        var bytes = data.AsSpan(0, length).Slice(position, count * sizeof(ushort));
        var values = new ushort[count];
        bytes.CopyTo(MemoryMarshal.AsBytes(values.AsSpan()));
        position += bytes.Length;
        return values;
    }

    /// <summary>Skips bytes, but stops at the last byte of the data and not behind it.</summary>
    public void SkipBytes(int bytesCount)
    {
        var target = (long)position + bytesCount;
        position = target < length ? (int)target : Math.Max(length - 1, 0);
    }

    /// <summary>Returns the next bytes, or throws an exception if there are too few.</summary>
    ReadOnlySpan<byte> Take(int count)
    {
        var start = position;
        if (start > length - count)
        {
            // Move behind the end of the data, so that later reads fail, too.
            position = Math.Max(start, length) + 1;
            throw new IndexOutOfRangeException($"{count} bytes were asked for at {start} of {length}.");
        }
        position += count;
        return data.AsSpan(start, count);
    }
}
