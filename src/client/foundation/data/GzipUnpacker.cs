using System.Buffers.Binary;
using System.IO.Compression;

namespace Trelm.Foundation;

/// <summary>Decompresses many gzip blocks, one after the other, without allocating memory for each.</summary>
public sealed class GzipUnpacker
{
    /// <summary>Highest possible ratio between the decompressed and the compressed length of a gzip block.</summary>
    const long MaxCompressionRatio = 1032;

    /// <summary>Length of a gzip block without any content, in bytes.</summary>
    const int MinBlockLength = 20;

    readonly MemoryStream packed = new();

    /// <summary>
    /// The stream that decompresses the blocks. It reads each block as if it were appended to the previous one. Null if the next block
    /// needs a new stream, because it is the first one, or because the previous one was not read completely.
    /// </summary>
    GZipStream? stream;

    /// <summary>
    /// Decompresses a block to the start of the buffer and returns the decompressed length. If the buffer is too small, it is replaced by a
    /// larger one. If the end of the block is missing, the part that exists is decompressed.
    /// </summary>
    /// <exception cref="InvalidDataException">The block is damaged.</exception>
    public int Unpack(ReadOnlySpan<byte> block, ref byte[] buffer)
    {
        // Check the length and the first two bytes, which are the same in every gzip block. The stream cannot do this, because the same
        // stream decompresses many blocks: only in the first one does it report wrong bytes. In later ones, it takes them for the end of
        // its data.
        var isGzip = block.Length >= MinBlockLength && block is [0x1F, 0x8B, ..];
        if (!isGzip) throw new InvalidDataException($"These {block.Length} bytes are not packed.");

        // The last four bytes hold the decompressed length. In a damaged block this can be any number, so limit the buffer to what the
        // block can contain.
        var announcedLength = BinaryPrimitives.ReadUInt32LittleEndian(block[^4..]);
        var maxLength = Math.Min(block.Length * MaxCompressionRatio, Array.MaxLength - 1);
        // Add one byte. Otherwise the loop below would end when the buffer is full, before the stream has checked the end of the block.
        var neededLength = (int)Math.Min(announcedLength, maxLength) + 1;
        if (buffer.Length < neededLength) buffer = new byte[neededLength];

        packed.SetLength(0);
        packed.Write(block);
        packed.Position = 0;
        // Use the stream of the previous block again, because a new one would allocate memory.
        var current = stream ?? new(packed, CompressionMode.Decompress);
        stream = null;
        var length = 0;
        while (length < buffer.Length)
        {
            var count = current.Read(buffer, length, buffer.Length - length);
            if (count <= 0) break;
            length += count;
        }
        // Keep the stream for the next block. After an incomplete block, it could not continue with another one.
        var isComplete = length == announcedLength;
        if (isComplete) stream = current;
        return length;
    }
}
