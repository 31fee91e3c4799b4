using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class CompressionTests
{
    /// <summary>Data that can be compressed well.</summary>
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
        // Compress a part of the array, from index 100 on.
        byte[]? packed = null;
        var length = MiscUtil.Compress(text, 100, 30000, ref packed, hasHeader);
        byte[]? plain = null, given = new byte[30000];
        Assert.Equal(30000, MiscUtil.Decompress(packed!, 0, length, 16, ref plain, hasHeader));
        Assert.Equal(30000, MiscUtil.Decompress(packed!, 0, length, 16, ref given, hasHeader));
        Assert.Equal(text[100..30100], plain![..30000]);
        Assert.Equal(text[100..30100], given);
    }

    [Fact]
    public void Empty_data_is_compressed_to_a_valid_stream()
    {
        Assert.Equal("1F8B08000000000000030300" + new string('0', 16), Convert.ToHexString(Compressed([], hasHeader: true)));
        Assert.Equal("0300", Convert.ToHexString(Compressed([], hasHeader: false)));
        byte[]? plain = null;
        Assert.Equal(0, MiscUtil.Decompress([], 0, 0, estimatedSize: 64, ref plain, hasHeader: true));
        Assert.Equal(64, plain!.Length);
    }

    [Fact]
    public void The_wrong_format_gives_no_data_and_an_incomplete_stream_gives_its_first_part()
    {
        byte[]? plain = null;
        byte[] gzip = Compressed(text, hasHeader: true), raw = Compressed(text, hasHeader: false);
        Assert.Equal(0, MiscUtil.Decompress(gzip, 0, gzip.Length, 64, ref plain, hasHeader: false));
        Assert.Equal(0, MiscUtil.Decompress(raw, 0, raw.Length, 64, ref plain, hasHeader: true));
        Assert.Null(plain);

        gzip[^6] ^= 1;      // Change the checksum.
        MiscUtil.Decompress(gzip, 0, gzip.Length, 64, ref plain, hasHeader: true);
        Assert.Null(plain);

        var restoredLength = MiscUtil.Decompress(gzip, 0, gzip.Length / 2, 64, ref plain, hasHeader: true);
        Assert.InRange(restoredLength, 1, text.Length - 1);
        Assert.Equal(text[..restoredLength], plain![..restoredLength]);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(10)]
    [InlineData(8192)]
    [InlineData(50000)]
    public void Bytes_after_the_end_of_gzip_data_are_ignored(int length)
    {
        byte[] member = Compressed(text[..length], hasHeader: true), given = new byte[length];
        // Other gzip data, two beginnings of gzip data that are not valid, and zeros.
        byte[][] rests =
            [Compressed(text, hasHeader: true), [0x1f, 0x8b, 1, 2, 3], [0x1f, 0x8b, 8, 0, 1, 2, 3, 4, 5, 6, 7, 8], new byte[100]];
        foreach (var rest in rests)
        {
            byte[] all = [.. member, .. rest];
            Assert.Equal(length, MiscUtil.Decompress(all, 0, all.Length, estimatedSize: 0, ref given!, hasHeader: true));
            Assert.Equal(text[..length], given);
        }
    }

    [Fact]
    public void Gzip_data_can_end_exactly_at_the_end_of_the_read_buffer()
    {
        // Random bytes cannot be compressed, so the gzip data is slightly longer than they are. It ends close to the end of the buffer.
        var randomBytes = new byte[MiscUtil.DECOMPRESS_BUFFER_SIZE];
        new Random(1).NextBytes(randomBytes);
        for (var length = randomBytes.Length - 40; length <= randomBytes.Length; length++)
        {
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
