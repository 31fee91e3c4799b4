using System.Buffers.Binary;
using System.IO.Compression;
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
        using var sink = Sink(decompressed, estimatedSize);
        if (hasHeader) inLength = FirstMember(inBuffer, inOffset, inLength);
        using var source = new MemoryStream(inBuffer, inOffset, inLength, writable: false);
        using Stream inflate = hasHeader
            ? new GZipStream(source, CompressionMode.Decompress)
            : new DeflateStream(source, CompressionMode.Decompress);
        try
        {
            int count;
            while ((count = inflate.Read(DecompressBuffer, 0, DECOMPRESS_BUFFER_SIZE)) > 0)
            {
                if (count > maxLength - sink.Position) return (int)sink.Position;
                sink.Write(DecompressBuffer, 0, count);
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

    /// <summary>The length of the first gzip member: the framework would read on into a second one.</summary>
    static int FirstMember(byte[] buffer, int offset, int length)
    {
        ReadOnlySpan<byte> data = buffer.AsSpan(offset, length), start = [0x1f, 0x8b, 8];
        for (var end = emptyGzip.Length; end < length; end++)
        {
            if (data[end..].IndexOf(start) is not (>= 0 and var next)) break;
            end += next;
            // these three bytes may also stand inside the packed data
            if (Inflated(end) == BinaryPrimitives.ReadUInt32LittleEndian(data[(end - 4)..])) return end;
        }
        return length;

        long Inflated(int end)
        {
            using GZipStream inflate = new(new MemoryStream(buffer, offset, end, writable: false), CompressionMode.Decompress);
            var total = 0L;
            try { while (inflate.Read(DecompressBuffer) is > 0 and var count) total += count; }
            catch (InvalidDataException) { return -1; }
            return total;
        }
    }

    static MemoryStream Sink(byte[]? given, int capacity) => given is null ? new(capacity) : new(given);
}
