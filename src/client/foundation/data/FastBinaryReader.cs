using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Trelm.Foundation;

/// <summary>Reads little-endian values straight from a byte array, wherever a binary reader is expected.</summary>
/// <remarks>64-bit numbers, decimals and texts still come from the base stream, whose position is another: do not mix them in.</remarks>
public sealed class FastBinaryReader(byte[] buffer, int len) : BinaryReader(new MemoryStream(buffer, 0, len))
{
    byte[] data = buffer;

    /// <summary>The index of the next byte.</summary>
    public int position;

    /// <summary>How much of the array holds data: nothing is read past it, where a shared array keeps what it held before.</summary>
    public int length { get; private set; } = len;

    /// <summary>Goes on with other data, so that one reader serves for many.</summary>
    public void Restart(byte[] buffer, int len)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(len, buffer.Length);
        (data, length, position) = (buffer, len, 0);
    }

    public override bool ReadBoolean() => Take(1)[0] != 0;
    public override byte ReadByte() => Take(1)[0];
    public override sbyte ReadSByte() => (sbyte)Take(1)[0];

    /// <summary>One byte as a character code: no text decoding.</summary>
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

    public ushort[] ReadUInt16s(int count)
    {
        var bytes = data.AsSpan(0, length).Slice(position, count * sizeof(ushort));
        var values = new ushort[count];
        bytes.CopyTo(MemoryMarshal.AsBytes(values.AsSpan()));
        position += bytes.Length;
        return values;
    }

    /// <summary>Stops on the last byte of the data, not after it.</summary>
    public void SkipBytes(int bytesCount)
    {
        var target = (long)position + bytesCount;
        position = target < length ? (int)target : Math.Max(length - 1, 0);
    }

    /// <summary>The next bytes; a failed read still moves on to just after the missing byte.</summary>
    ReadOnlySpan<byte> Take(int count)
    {
        var start = position;
        if (start > length - count)
        {
            position = Math.Max(start, length) + 1;
            throw new IndexOutOfRangeException($"{count} bytes were asked for at {start} of {length}.");
        }
        position += count;
        return data.AsSpan(start, count);
    }
}
