using System.Buffers.Binary;

namespace Trelm.Net;

/// <summary>Reads numbers and blocks of bytes from a buffer.</summary>
public static class NetUtilites
{
    /// <summary>Reads a number of four bytes.</summary>
    /// <param name="reverseByte">True when the number is stored in big-endian order, with its highest byte first.</param>
    public static int ReadInt(byte[] bytes, int offset, bool reverseByte) =>
        reverseByte ? BinaryPrimitives.ReadInt32BigEndian(bytes.AsSpan(offset)) : BitConverter.ToInt32(bytes, offset);

    public static byte[] ReadBytes(byte[] bytes, int offset, int len) => bytes.AsSpan(offset, len).ToArray();

    /// <summary>Returns a number with its bytes in reverse order.</summary>
    public static short ReverseBytes(short value) => BinaryPrimitives.ReverseEndianness(value);

    /// <inheritdoc cref="ReverseBytes(short)"/>
    public static int ReverseBytes(int value) => BinaryPrimitives.ReverseEndianness(value);

    /// <inheritdoc cref="ReverseBytes(short)"/>
    public static uint ReverseBytes(uint value) => BinaryPrimitives.ReverseEndianness(value);

    /// <summary>Copies bytes within a buffer. Source and target may overlap.</summary>
    public static void MemMove(byte[] buffer, int from, int to, int count) => buffer.AsSpan(from, count).CopyTo(buffer.AsSpan(to));
}
