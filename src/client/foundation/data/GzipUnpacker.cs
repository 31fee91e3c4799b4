using System.Buffers.Binary;
using System.IO.Compression;

namespace Trelm.Foundation;

/// <summary>Unpacks many gzip blocks, one after the other, without allocating memory for each.</summary>
public sealed class GzipUnpacker
{
    /// <summary>Highest number of unpacked bytes that one packed byte can stand for in gzip.</summary>
    const long MaxCompressionRatio = 1032;

    /// <summary>Length of a gzip block without any content, in bytes.</summary>
    const int MinBlockLength = 20;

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
        var isGzip = block.Length >= MinBlockLength && block is [0x1F, 0x8B, ..];
        if (!isGzip) throw new InvalidDataException($"These {block.Length} bytes are not packed.");

        // The last four bytes hold the unpacked length. In a damaged block this can be any number, so limit the buffer to what the block
        // can contain.
        var announcedLength = BinaryPrimitives.ReadUInt32LittleEndian(block[^4..]);
        var maxLength = Math.Min(block.Length * MaxCompressionRatio, Array.MaxLength - 1);
        // One byte more lets the last read find the end of the block, and not just a full buffer.
        var neededLength = (int)Math.Min(announcedLength, maxLength) + 1;
        if (buffer.Length < neededLength) buffer = new byte[neededLength];

        packed.SetLength(0);
        packed.Write(block);
        packed.Position = 0;
        // Reuse the stream: it reads the next block as if it were appended to the last one. Keep it only if this block turns out to be
        // complete.
        var current = stream ?? new(packed, CompressionMode.Decompress);
        stream = null;
        var length = 0;
        while (length < buffer.Length)
        {
            var count = current.Read(buffer, length, buffer.Length - length);
            if (count <= 0) break;
            length += count;
        }
        if (length == announcedLength) stream = current;
        return length;
    }
}
