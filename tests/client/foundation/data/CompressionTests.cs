using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class CompressionTests
{
    /// <summary>Data that can be compressed well, because the same 1792 bytes are repeated many times.</summary>
    static readonly byte[] text = [.. Enumerable.Range(0, 50000).Select(i => (byte)(i * i / 7))];

    /// <summary>Returns compressed data in the gzip format, or as raw deflate data if it has no header.</summary>
    static byte[] Compressed(byte[] data, bool hasHeader)
    {
        byte[]? compressed = null;
        var length = MiscUtil.Compress(data, 0, data.Length, ref compressed, hasHeader);
        return compressed![..length];
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Decompressing_restores_the_data_in_a_new_or_a_given_buffer(bool hasHeader)
    {
        // Compress only a part of the array. Data with a header has the gzip format, and data without one is raw deflate data.
        const int Start = 100, Length = 30000;
        byte[]? packed = null;
        var packedLength = MiscUtil.Compress(text, Start, Length, ref packed, hasHeader);

        // The estimated size is much too small, so a new buffer has to grow.
        byte[]? created = null, given = new byte[Length];
        Assert.Equal(Length, MiscUtil.Decompress(packed!, 0, packedLength, estimatedSize: 16, ref created, hasHeader));
        Assert.Equal(Length, MiscUtil.Decompress(packed!, 0, packedLength, estimatedSize: 16, ref given, hasHeader));
        Assert.Equal(text[Start..(Start + Length)], created![..Length]);
        Assert.Equal(text[Start..(Start + Length)], given);
    }

    [Fact]
    public void Empty_data_is_compressed_to_a_valid_stream()
    {
        // Empty deflate data consists of the bytes 03 and 00. Gzip adds a header, and the checksum and the length, which are both 0.
        const string Header = "1F8B0800000000000003", Empty = "0300", ChecksumAndLength = "0000000000000000";
        Assert.Equal(Empty, Convert.ToHexString(Compressed([], hasHeader: false)));
        Assert.Equal(Header + Empty + ChecksumAndLength, Convert.ToHexString(Compressed([], hasHeader: true)));

        // Decompressing no bytes at all gives no data either. The new buffer has the estimated size.
        byte[]? plain = null;
        Assert.Equal(0, MiscUtil.Decompress([], 0, 0, estimatedSize: 64, ref plain, hasHeader: true));
        Assert.Equal(64, plain!.Length);
    }

    [Fact]
    public void The_wrong_format_gives_no_data_and_an_incomplete_stream_gives_its_first_part()
    {
        byte[]? plain = null;
        byte[] gzip = Compressed(text, hasHeader: true), raw = Compressed(text, hasHeader: false);
        // Read gzip data as raw data, and raw data as gzip data.
        Assert.Equal(0, MiscUtil.Decompress(gzip, 0, gzip.Length, estimatedSize: 64, ref plain, hasHeader: false));
        Assert.Equal(0, MiscUtil.Decompress(raw, 0, raw.Length, estimatedSize: 64, ref plain, hasHeader: true));
        Assert.Null(plain);

        // The last eight bytes are the checksum and the length. Change the checksum.
        gzip[^6] ^= 1;
        MiscUtil.Decompress(gzip, 0, gzip.Length, estimatedSize: 64, ref plain, hasHeader: true);
        Assert.Null(plain);

        // The first half of the stream does not contain the wrong checksum.
        var restoredLength = MiscUtil.Decompress(gzip, 0, gzip.Length / 2, estimatedSize: 64, ref plain, hasHeader: true);
        Assert.InRange(restoredLength, 1, text.Length - 1);
        Assert.Equal(text[..restoredLength], plain![..restoredLength]);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(10)]
    [InlineData(MiscUtil.DECOMPRESS_BUFFER_SIZE)]
    [InlineData(50000)]
    public void Bytes_after_the_end_of_gzip_data_are_ignored(int length)
    {
        byte[] gzip = Compressed(text[..length], hasHeader: true), given = new byte[length];
        // The data is followed by other gzip data, by two beginnings of gzip data that are not valid, or by zeros.
        byte[][] rests =
            [Compressed(text, hasHeader: true), [0x1f, 0x8b, 1, 2, 3], [0x1f, 0x8b, 8, 0, 1, 2, 3, 4, 5, 6, 7, 8], new byte[100]];
        foreach (var rest in rests)
        {
            byte[] all = [.. gzip, .. rest];
            Assert.Equal(length, MiscUtil.Decompress(all, 0, all.Length, estimatedSize: 0, ref given!, hasHeader: true));
            Assert.Equal(text[..length], given);
        }
    }

    [Fact]
    public void Gzip_data_can_end_exactly_at_the_end_of_the_read_buffer()
    {
        // Random bytes cannot be compressed, so the gzip data is a few bytes longer than they are. Try all lengths close to the size of the
        // buffer, so that the gzip data also ends exactly there.
        var randomBytes = new byte[MiscUtil.DECOMPRESS_BUFFER_SIZE];
        new Random(1).NextBytes(randomBytes);
        for (var length = randomBytes.Length - 40; length <= randomBytes.Length; length++)
        {
            // The gzip data that follows must not be decompressed.
            byte[] all = [.. Compressed(randomBytes[..length], hasHeader: true), .. Compressed(text, hasHeader: true)];
            byte[]? plain = null;
            Assert.Equal(length, MiscUtil.Decompress(all, 0, all.Length, estimatedSize: 0, ref plain, hasHeader: true));
        }
    }

    [Fact]
    public void An_array_that_is_too_small_for_the_result_throws_an_exception()
    {
        var small = new byte[10];
        Assert.ThrowsAny<NotSupportedException>(() => MiscUtil.Compress(text, 0, text.Length, ref small!, hasHeader: true));
        var packed = Compressed(text, hasHeader: true);
        Assert.ThrowsAny<NotSupportedException>(
            () => MiscUtil.Decompress(packed, 0, packed.Length, estimatedSize: 0, ref small!, hasHeader: true));
    }
}
