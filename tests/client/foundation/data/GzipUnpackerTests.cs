using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class GzipUnpackerTests
{
    readonly GzipUnpacker unpacker = new();

    [Fact]
    public void Blocks_of_any_length_follow_each_other_without_garbage()
    {
        byte[] buffer = new byte[4];
        byte[][] contents = [[.. Enumerable.Range(0, 30000).Select(static i => (byte)(i * i))], [], [7], new byte[50000]];
        var blocks = Array.ConvertAll(contents, Pack);
        var before = 0L;
        for (var round = 0; round < 3; round++)
        {
            if (round == 2) before = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < blocks.Length; i++)
            {
                var length = unpacker.Unpack(blocks[i], ref buffer);
                if (!buffer.AsSpan(0, length).SequenceEqual(contents[i])) Assert.Fail($"block {i} came out wrong");
            }
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void A_damaged_block_harms_no_other()
    {
        byte[] buffer = [], content = [.. Enumerable.Range(0, 30000).Select(static i => (byte)(i * i))], whole = Pack(content);
        var flipped = (byte[])whole.Clone();
        flipped[^6] ^= 1;
        var boasting = (byte[])whole.Clone();
        boasting[^1] = 127;
        Assert.InRange(unpacker.Unpack(whole.AsSpan(0, whole.Length / 2), ref buffer), 1, content.Length - 1);
        AssertWhole();
        Assert.Throws<InvalidDataException>(() => unpacker.Unpack(flipped, ref buffer));
        AssertWhole();
        Assert.Throws<InvalidDataException>(() => unpacker.Unpack(content, ref buffer));
        Assert.Throws<InvalidDataException>(() => unpacker.Unpack(whole.AsSpan(0, 3), ref buffer));
        AssertWhole();
        Assert.Throws<InvalidDataException>(() => unpacker.Unpack(Pack([]).AsSpan(0..^1), ref buffer));
        AssertWhole();
        Assert.Throws<InvalidDataException>(() => unpacker.Unpack(boasting, ref buffer));
        Assert.True(buffer.Length <= whole.Length * 1032 + 1);
        AssertWhole();

        void AssertWhole() => Assert.Equal(content, buffer.AsSpan(0, unpacker.Unpack(whole, ref buffer)));
    }

    static byte[] Pack(byte[] content)
    {
        byte[]? packed = null;
        var length = MiscUtil.Compress(content, 0, content.Length, ref packed, hasHeader: true);
        return packed![..length];
    }
}
