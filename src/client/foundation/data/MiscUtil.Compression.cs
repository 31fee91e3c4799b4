using System.Buffers.Binary;
using System.IO.Compression;
using System.IO.Hashing;
using System.Security.Cryptography;

namespace Trelm.Foundation;

/// <summary>Compression, digests, colours, scene objects by name and the mesh builders of the map.</summary>
public static partial class MiscUtil
{
    public const int DECOMPRESS_BUFFER_SIZE = 8192;

    /// <summary>Splits a text asset into its lines.</summary>
    public const string LINE_SPLIT_RE = @"\r\n|\n\r|\n|\r";

    // The framework writes no stream at all for no bytes; our readers and files expect an empty one.
    static readonly byte[] emptyGzip = [0x1f, 0x8b, 8, 0, 0, 0, 0, 0, 0, 3, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0];
    static readonly byte[] emptyDeflate = [3, 0];

    /// <summary>What the stream may not have read yet when it has given all: the end of its data, and 8 bytes of checksum and length.</summary>
    const int EndLength = 16;

    /// <summary>The one read chunk of <see cref="Decompress"/>, which is therefore for the main thread.</summary>
    static readonly byte[] DecompressBuffer = new byte[DECOMPRESS_BUFFER_SIZE];

    /// <summary>Compresses a range as a gzip member, or without header as raw deflate; returns the compressed length.</summary>
    /// <param name="compressed">Filled from its start and never grown; where null, receives a buffer that may be longer than the result.</param>
    public static int Compress(byte[] inBuffer, int inOffset, int inLength, ref byte[]? compressed, bool hasHeader)
    {
        using var sink = Sink(compressed, inLength);
        if (inLength == 0) sink.Write(hasHeader ? emptyGzip : emptyDeflate);
        else
        {
            using Stream deflate = hasHeader
                ? new GZipStream(sink, CompressionLevel.Optimal, leaveOpen: true)
                : new DeflateStream(sink, CompressionLevel.Optimal, leaveOpen: true);
            deflate.Write(inBuffer, inOffset, inLength);
        }
        compressed ??= sink.GetBuffer();
        return (int)sink.Position;
    }

    /// <summary>Inflates a gzip member, or without header raw deflate; returns the inflated length.</summary>
    /// <remarks>A cut stream gives what it holds. A corrupt one, or one of the other kind, shows only in <paramref name="decompressed"/> staying null.</remarks>
    /// <param name="decompressed">Filled from its start and never grown; where null, receives a buffer that may be longer than the result.</param>
    /// <param name="maxLength">What would become longer is taken for corrupt: half a megabyte can hold half a gigabyte.</param>
    public static int Decompress(byte[] inBuffer, int inOffset, int inLength, int estimatedSize, ref byte[]? decompressed, bool hasHeader, int maxLength = int.MaxValue)
    {
        // an empty member gives nothing that tells its end, and the framework would read on
        if (hasHeader && inBuffer.AsSpan(inOffset, inLength) is [_, _, _, 0, _, _, _, _, _, _, 3, 0, ..]) inLength = Math.Min(inLength, emptyGzip.Length);
        using var sink = Sink(decompressed, estimatedSize);
        using var source = new MemoryStream(inBuffer, inOffset, inLength, writable: false);
        using Stream inflate = hasHeader
            ? new GZipStream(source, CompressionMode.Decompress)
            : new DeflateStream(source, CompressionMode.Decompress);
        var checksum = new Crc32();
        try
        {
            int count;
            while ((count = inflate.Read(DecompressBuffer, 0, DECOMPRESS_BUFFER_SIZE)) > 0)
            {
                if (count > maxLength - sink.Position) return (int)sink.Position;
                sink.Write(DecompressBuffer, 0, count);
                if (!hasHeader) continue;
                // the framework would read on into what follows the member
                checksum.Append(DecompressBuffer.AsSpan(0, count));
                if (HasEnded(inBuffer.AsSpan(inOffset, Math.Min(inLength, (int)source.Position + EndLength)), checksum, sink.Position)) break;
            }
        }
        catch (InvalidDataException)
        {
            return (int)sink.Position;
        }
        decompressed ??= sink.GetBuffer();
        return (int)sink.Position;
    }

    /// <summary>The digest of a file in lower-case hexadecimal; null where there is no file.</summary>
    public static string? GetMD5(string filePath)
    {
        if (!File.Exists(filePath)) return null;
        using var file = File.OpenRead(filePath);
        return Convert.ToHexStringLower(MD5.HashData(file));
    }

    public static string GetMD5(byte[] rawData) => Convert.ToHexStringLower(MD5.HashData(rawData));

    /// <summary>Whether the checksum and the length of what has come out stand in the input read so far: they end a gzip member.</summary>
    static bool HasEnded(ReadOnlySpan<byte> input, Crc32 checksum, long length)
    {
        Span<byte> end = stackalloc byte[8];
        checksum.GetCurrentHash(end);
        BinaryPrimitives.WriteUInt32LittleEndian(end[4..], (uint)length);
        // the stream reads a block ahead
        return input[Math.Max(0, input.Length - 2 * DECOMPRESS_BUFFER_SIZE)..].IndexOf(end) >= 0;
    }

    static MemoryStream Sink(byte[]? given, int capacity) => given is null ? new(capacity) : new(given);
}
