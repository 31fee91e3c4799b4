using System.Buffers.Binary;
using System.Text;

namespace Trelm.Sample.Server.Game;

/// <summary>
/// Reads a message of a client, in the layout that <see cref="Message"/> describes. Throws <see cref="InvalidDataException"/> if the
/// message is too short.
/// </summary>
ref struct MessageReader(ReadOnlySpan<byte> body)
{
    ReadOnlySpan<byte> rest = body;

    public ushort Short() => BinaryPrimitives.ReadUInt16BigEndian(Take(2));
    public uint Number() => BinaryPrimitives.ReadUInt32BigEndian(Take(4));
    public string Text() => Encoding.UTF8.GetString(Take(Short()));

    ReadOnlySpan<byte> Take(int count)
    {
        if (rest.Length < count) throw new InvalidDataException("The message ends too early.");
        var taken = rest[..count];
        rest = rest[count..];
        return taken;
    }
}
