using System.Buffers.Binary;
using System.IO.Compression;

namespace Trelm.Foundation;

/// <summary>Unpacks one gzip block after another without garbage.</summary>
public sealed class GzipUnpacker
{
    /// <summary>No packed byte stands for more.</summary>
    const long MaxRatio = 1032;

    /// <summary>Of a block that holds nothing. The last four bytes of each tell the unpacked length.</summary>
    const int LeastLength = 20;

    readonly MemoryStream packed = new();
    GZipStream? stream;

    /// <summary>Fills the buffer from its start and returns the length; the buffer grows where it must. A cut block gives what it holds.</summary>
    /// <exception cref="InvalidDataException">The block is damaged.</exception>
    public int Unpack(ReadOnlySpan<byte> block, ref byte[] buffer)
    {
        // after another block the stream would only take these bytes for its end
        if (block.Length < LeastLength || block is not [0x1F, 0x8B, ..]) throw new InvalidDataException($"These {block.Length} bytes are not packed.");
        var announced = BinaryPrimitives.ReadUInt32LittleEndian(block[^4..]);
        // a damaged end may announce anything
        var room = (int)Math.Min(announced, Math.Min(block.Length * MaxRatio, Array.MaxLength - 1)) + 1;
        if (buffer.Length < room) buffer = new byte[room];

        packed.SetLength(0);
        packed.Write(block);
        packed.Position = 0;
        // the stream takes the next block for one that was appended to the last
        var current = stream ?? new(packed, CompressionMode.Decompress);
        stream = null;
        int length = 0, count;
        while (length < buffer.Length && (count = current.Read(buffer, length, buffer.Length - length)) > 0) length += count;
        if (length == announced) stream = current;
        return length;
    }
}
