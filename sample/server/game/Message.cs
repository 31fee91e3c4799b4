using System.Buffers.Binary;
using System.Text;

namespace Trelm.Sample.Server.Game;

/// <summary>
/// Builds a message to a client. After the kind of the message come numbers of four bytes, and texts that start with their length in two
/// bytes. All numbers are big-endian.
/// </summary>
/// <remarks>The client's scripts define the same layouts in Protos/Messages.lua.</remarks>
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

    /// <summary>Adds bytes in the same way as a text: first their number in two bytes, and then the bytes themselves.</summary>
    public Message Add(byte[] bytes)
    {
        AddShort((ushort)bytes.Length);
        body.Write(bytes);
        return this;
    }

    /// <summary>Adds a list: its length, then its numbers.</summary>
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
