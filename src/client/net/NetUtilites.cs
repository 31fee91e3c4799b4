using System.Buffers.Binary;

namespace Trelm.Net;

/// <summary>Numbers and pieces of the byte stream.</summary>
public static class NetUtilites
{
    /// <param name="reverseByte">The number is written with its highest byte first.</param>
    public static int ReadInt(byte[] bytes, int offset, bool reverseByte) =>
        reverseByte ? BinaryPrimitives.ReadInt32BigEndian(bytes.AsSpan(offset)) : BitConverter.ToInt32(bytes, offset);

    public static byte[] ReadBytes(byte[] bytes, int offset, int len) => bytes.AsSpan(offset, len).ToArray();

    public static short ReverseBytes(short value) => BinaryPrimitives.ReverseEndianness(value);
    public static int ReverseBytes(int value) => BinaryPrimitives.ReverseEndianness(value);
    public static uint ReverseBytes(uint value) => BinaryPrimitives.ReverseEndianness(value);

    /// <summary>Moves bytes towards the start of a buffer.</summary>
    public static void MemMove(byte[] buffer, int from, int to, int count) => buffer.AsSpan(from, count).CopyTo(buffer.AsSpan(to));
}
