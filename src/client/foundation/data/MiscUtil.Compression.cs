using System.Buffers.Binary;
using System.IO.Compression;
using System.IO.Hashing;
using System.Security.Cryptography;

namespace Trelm.Foundation;

/// <summary>Helpers for compression, hashes, colours and scene objects, and the mesh builders of the map.</summary>
public static partial class MiscUtil
{
    public const int DECOMPRESS_BUFFER_SIZE = 8192;

    /// <summary>Regular expression for splitting a text asset into its lines.</summary>
    public const string LINE_SPLIT_RE = @"\r\n|\n\r|\n|\r";

    // For empty input .NET writes nothing at all. Our readers and files need a valid stream without content, so write one of these instead.
    static readonly byte[] emptyGzip = [0x1f, 0x8b, 8, 0, 0, 0, 0, 0, 0, 3, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0];
    static readonly byte[] emptyDeflate = [3, 0];

    /// <summary>
    /// When all data is decompressed, the stream may not have read the last bytes of the input yet. This number of bytes has room for them:
    /// a few bytes that mark the end of the compressed data, and 8 bytes with the checksum and the length.
    /// </summary>
    const int EndLength = 16;

    /// <summary>Buffer that all calls of <see cref="Decompress"/> share, so they have to come from the main thread.</summary>
    static readonly byte[] DecompressBuffer = new byte[DECOMPRESS_BUFFER_SIZE];

    /// <summary>
    /// Compresses a range of bytes and returns the compressed length. With <paramref name="hasHeader"/>, the result has the gzip format,
    /// else it is raw deflate data.
    /// </summary>
    /// <param name="compressed">
    /// Array for the result, which is written to its start and has to fit. If this is null, a new array is created, which may be longer
    /// than the result.
    /// </param>
    public static int Compress(byte[] inBuffer, int inOffset, int inLength, ref byte[]? compressed, bool hasHeader)
    {
        using var output = CreateOutput(compressed, inLength);
        // For empty input, the streams of .NET would write nothing, which is no valid file.
        if (inLength == 0) output.Write(hasHeader ? emptyGzip : emptyDeflate);
        else
        {
            using Stream deflate = hasHeader
                ? new GZipStream(output, CompressionLevel.Optimal, leaveOpen: true)
                : new DeflateStream(output, CompressionLevel.Optimal, leaveOpen: true);
            deflate.Write(inBuffer, inOffset, inLength);
        }
        compressed ??= output.GetBuffer();
        return (int)output.Position;
    }

    /// <summary>
    /// Decompresses a range of bytes and returns the decompressed length. With <paramref name="hasHeader"/>, the input has the gzip format,
    /// else it is raw deflate data.
    /// </summary>
    /// <remarks>
    /// From an incomplete stream, the part that exists is decompressed. Damaged data or the wrong format throws no exception: the only sign
    /// is that <paramref name="decompressed"/> stays null.
    /// </remarks>
    /// <param name="decompressed">
    /// Array for the result, which is written to its start and has to fit. If this is null, a new array is created, which may be longer
    /// than the result.
    /// </param>
    /// <param name="estimatedSize">Length of the new array at first. It grows if the result is longer.</param>
    /// <param name="maxLength">
    /// Longer results are treated as damaged data. Without a limit, half a megabyte of input can become half a gigabyte.
    /// </param>
    public static int Decompress(byte[] inBuffer, int inOffset, int inLength, int estimatedSize, ref byte[]? decompressed, bool hasHeader,
        int maxLength = int.MaxValue)
    {
        // Other bytes can follow the gzip data, and .NET would try to decompress them, too. If the gzip data is empty, cut them off here.
        // Otherwise, the loop below stops before them. Empty data begins with a header without optional fields (the 0), followed by the two
        // bytes of an empty deflate stream (3 and 0).
        var isEmpty = hasHeader && inBuffer.AsSpan(inOffset, inLength) is [_, _, _, 0, _, _, _, _, _, _, 3, 0, ..];
        if (isEmpty) inLength = Math.Min(inLength, emptyGzip.Length);

        using var output = CreateOutput(decompressed, estimatedSize);
        using var input = new MemoryStream(inBuffer, inOffset, inLength, writable: false);
        using Stream inflate = hasHeader
            ? new GZipStream(input, CompressionMode.Decompress)
            : new DeflateStream(input, CompressionMode.Decompress);
        var checksum = new Crc32();
        try
        {
            while (true)
            {
                var count = inflate.Read(DecompressBuffer, 0, DECOMPRESS_BUFFER_SIZE);
                if (count <= 0) break;
                var isTooLong = count > maxLength - output.Position;
                if (isTooLong) return (int)output.Position;
                output.Write(DecompressBuffer, 0, count);
                if (!hasHeader) continue;

                // Stop at the end of the gzip data, because .NET would continue with the bytes that follow.
                checksum.Append(DecompressBuffer.AsSpan(0, count));
                var readLength = Math.Min(inLength, (int)input.Position + EndLength);
                if (HasEnded(inBuffer.AsSpan(inOffset, readLength), checksum, output.Position)) break;
            }
        }
        catch (InvalidDataException)
        {
            return (int)output.Position;
        }
        decompressed ??= output.GetBuffer();
        return (int)output.Position;
    }

    /// <summary>Returns the MD5 hash of a file in lower-case hexadecimal digits, or null if the file does not exist.</summary>
    public static string? GetMD5(string filePath)
    {
        if (!File.Exists(filePath)) return null;
        using var file = File.OpenRead(filePath);
        return Convert.ToHexStringLower(MD5.HashData(file));
    }

    public static string GetMD5(byte[] rawData) => Convert.ToHexStringLower(MD5.HashData(rawData));

    /// <summary>
    /// Returns true when the gzip data has ended. The data ends with the checksum and the length of the output, so this method searches for
    /// these 8 bytes.
    /// </summary>
    /// <param name="input">The input that the stream has read, and the next <see cref="EndLength"/> bytes.</param>
    static bool HasEnded(ReadOnlySpan<byte> input, Crc32 checksum, long length)
    {
        Span<byte> end = stackalloc byte[8];
        checksum.GetCurrentHash(end);
        BinaryPrimitives.WriteUInt32LittleEndian(end[4..], (uint)length);
        // The stream reads blocks of 8 KB. The searched bytes are in the last block or shortly after it, so it is enough to search 16 KB.
        var searchStart = Math.Max(0, input.Length - 2 * DECOMPRESS_BUFFER_SIZE);
        return input[searchStart..].IndexOf(end) >= 0;
    }

    /// <summary>Creates a stream that writes to the given array, or to a new one if the array is null.</summary>
    static MemoryStream CreateOutput(byte[]? buffer, int capacity) => buffer is null ? new(capacity) : new(buffer);
}
