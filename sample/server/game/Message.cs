using System.Buffers.Binary;
using System.Text;

namespace Trelm.Sample.Server.Game;

/// <summary>One message: its kind, then numbers of four bytes and texts with their length in two, the greatest byte first.</summary>
/// <remarks>The scripts know the same layouts in protos/messages.lua.</remarks>
sealed class Message(MessageKind kind)
{
    readonly MemoryStream body = new();

    public Message Add(uint number)
    {
        Span<byte> bytes = stackalloc byte[4];
        BinaryPrimitives.WriteUInt32BigEndian(bytes, number);
        body.Write(bytes);
        return this;
    }

    public Message Add(bool value) => Add(value ? 1u : 0u);
    public Message Add(string text) => Add(Encoding.UTF8.GetBytes(text));

    /// <summary>Bytes go as a text, too.</summary>
    public Message Add(byte[] bytes)
    {
        AddShort((ushort)bytes.Length);
        body.Write(bytes);
        return this;
    }

    /// <summary>A list: its length, then its numbers.</summary>
    public Message Add(params IReadOnlyCollection<uint> numbers)
    {
        Add((uint)numbers.Count);
        foreach (var number in numbers) Add(number);
        return this;
    }

    public byte[] ToArray() => [(byte)((ushort)kind >> 8), (byte)kind, .. body.ToArray()];

    void AddShort(ushort number)
    {
        body.WriteByte((byte)(number >> 8));
        body.WriteByte((byte)number);
    }
}
