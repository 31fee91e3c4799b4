using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class CompressionTests
{
    static readonly byte[] text = [.. Enumerable.Range(0, 50000).Select(i => (byte)(i * i / 7))];

    static byte[] Compressed(byte[] data, bool hasHeader)
    {
        byte[]? compressed = null;
        var length = MiscUtil.Compress(data, 0, data.Length, ref compressed, hasHeader);
        return compressed![..length];
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_range_comes_back_whole_into_a_new_or_a_given_buffer(bool hasHeader)
    {
        byte[]? packed = null;
        var length = MiscUtil.Compress(text, 100, 30000, ref packed, hasHeader);
        byte[]? plain = null, given = new byte[30000];
        Assert.Equal(30000, MiscUtil.Decompress(packed!, 0, length, 16, ref plain, hasHeader));
        Assert.Equal(30000, MiscUtil.Decompress(packed!, 0, length, 16, ref given, hasHeader));
        Assert.Equal(text[100..30100], plain![..30000]);
        Assert.Equal(text[100..30100], given);
    }

    [Fact]
    public void Nothing_is_still_a_whole_stream()
    {
        Assert.Equal("1F8B08000000000000030300" + new string('0', 16), Convert.ToHexString(Compressed([], true)));
        Assert.Equal("0300", Convert.ToHexString(Compressed([], false)));
        byte[]? plain = null;
        Assert.Equal(0, MiscUtil.Decompress([], 0, 0, 64, ref plain, true));
        Assert.Equal(64, plain!.Length);
    }

    [Fact]
    public void The_other_kind_of_stream_gives_nothing_and_a_cut_one_what_it_holds()
    {
        byte[]? plain = null;
        byte[] gzip = Compressed(text, true), raw = Compressed(text, false);
        Assert.Equal(0, MiscUtil.Decompress(gzip, 0, gzip.Length, 64, ref plain, false));
        Assert.Equal(0, MiscUtil.Decompress(raw, 0, raw.Length, 64, ref plain, true));
        Assert.Null(plain);

        gzip[^6] ^= 1;      // the checksum
        MiscUtil.Decompress(gzip, 0, gzip.Length, 64, ref plain, true);
        Assert.Null(plain);

        var held = MiscUtil.Decompress(gzip, 0, gzip.Length / 2, 64, ref plain, true);
        Assert.InRange(held, 1, text.Length - 1);
        Assert.Equal(text[..held], plain![..held]);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(10)]
    [InlineData(8192)]
    [InlineData(50000)]
    public void What_follows_a_gzip_member_is_ignored(int length)
    {
        byte[] member = Compressed(text[..length], true), given = new byte[length];
        foreach (byte[] rest in (byte[][])[Compressed(text, true), [0x1f, 0x8b, 1, 2, 3], [0x1f, 0x8b, 8, 0, 1, 2, 3, 4, 5, 6, 7, 8], new byte[100]])
        {
            byte[] all = [.. member, .. rest];
            Assert.Equal(length, MiscUtil.Decompress(all, 0, all.Length, 0, ref given!, true));
            Assert.Equal(text[..length], given);
        }
    }

    [Fact]
    public void A_gzip_member_may_end_just_where_a_read_does()
    {
        var noise = new byte[MiscUtil.DECOMPRESS_BUFFER_SIZE];
        new Random(1).NextBytes(noise);
        for (var length = noise.Length - 40; length <= noise.Length; length++)
        {
            byte[] all = [.. Compressed(noise[..length], true), .. Compressed(text, true)];
            byte[]? plain = null;
            Assert.Equal(length, MiscUtil.Decompress(all, 0, all.Length, 0, ref plain, true));
        }
    }

    [Fact]
    public void Output_that_does_not_fit_the_given_array_fails()
    {
        var small = new byte[10];
        Assert.ThrowsAny<NotSupportedException>(() => MiscUtil.Compress(text, 0, text.Length, ref small!, true));
        var packed = Compressed(text, true);
        Assert.ThrowsAny<NotSupportedException>(() => MiscUtil.Decompress(packed, 0, packed.Length, 0, ref small!, true));
    }
}
