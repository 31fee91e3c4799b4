using System.Buffers.Binary;
using System.IO.Compression;

namespace Trelm.Foundation;

/// <summary>Unpacks many gzip blocks, one after the other, without allocating memory for each.</summary>
public sealed class GzipUnpacker
{
    /// <summary>Highest number of unpacked bytes that one packed byte can stand for in gzip.</summary>
    const long MaxRatio = 1032;

    /// <summary>Length of a gzip block without any content, in bytes.</summary>
    const int LeastLength = 20;

    readonly MemoryStream packed = new();
    GZipStream? stream;

    /// <summary>
    /// Unpacks a block to the start of the buffer, which is replaced by a larger one if necessary. Returns the unpacked length. From an
    /// incomplete block, the part that exists is unpacked.
    /// </summary>
    /// <exception cref="InvalidDataException">The block is damaged.</exception>
    public int Unpack(ReadOnlySpan<byte> block, ref byte[] buffer)
    {
        // Check the first bytes here. After an earlier block, the stream would take wrong bytes for the end of its data and report no
        // error.
        if (block.Length < LeastLength || block is not [0x1F, 0x8B, ..]) throw new InvalidDataException($"These {block.Length} bytes are not packed.");
        var announced = BinaryPrimitives.ReadUInt32LittleEndian(block[^4..]);
        // The last four bytes hold the unpacked length. In a damaged block this can be any number, so limit the buffer to what the block
        // can contain.
        var room = (int)Math.Min(announced, Math.Min(block.Length * MaxRatio, Array.MaxLength - 1)) + 1;
        if (buffer.Length < room) buffer = new byte[room];

        packed.SetLength(0);
        packed.Write(block);
        packed.Position = 0;
        // Reuse the stream: it reads the next block as if it were appended to the last one. Keep it only if this block turns out to be
        // complete.
        var current = stream ?? new(packed, CompressionMode.Decompress);
        stream = null;
        int length = 0, count;
        while (length < buffer.Length && (count = current.Read(buffer, length, buffer.Length - length)) > 0) length += count;
        if (length == announced) stream = current;
        return length;
    }
}
