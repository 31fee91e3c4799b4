using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class GzipUnpackerTests
{
    readonly GzipUnpacker unpacker = new();

    [Fact]
    public void Blocks_of_any_length_are_unpacked_without_allocating_memory()
    {
        byte[] buffer = new byte[4];
        byte[][] contents = [[.. Enumerable.Range(0, 30000).Select(static i => (byte)(i * i))], [], [7], new byte[50000]];
        var blocks = Array.ConvertAll(contents, Compress);
        var allocatedBefore = 0L;
        for (var round = 0; round < 3; round++)
        {
            // The first rounds enlarge the buffers.
            if (round == 2) allocatedBefore = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < blocks.Length; i++)
            {
                var length = unpacker.Unpack(blocks[i], ref buffer);
                if (!buffer.AsSpan(0, length).SequenceEqual(contents[i])) Assert.Fail($"Block {i} was not unpacked correctly.");
            }
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - allocatedBefore);
    }

    [Fact]
    public void After_a_damaged_block_the_next_one_is_unpacked_correctly()
    {
        byte[] buffer = [], content = [.. Enumerable.Range(0, 30000).Select(static i => (byte)(i * i))], whole = Compress(content);
        // The last eight bytes of a block are its checksum and its length, with the highest byte last.
        var wrongChecksum = (byte[])whole.Clone();
        wrongChecksum[^6] ^= 1;
        var wrongLength = (byte[])whole.Clone();
        wrongLength[^1] = 127;      // The block now claims to contain about 2 GB.

        // From an incomplete block, the part that exists is unpacked. A wrong checksum causes an exception.
        Assert.InRange(unpacker.Unpack(whole.AsSpan(0, whole.Length / 2), ref buffer), 1, content.Length - 1);
        AssertNextBlockIsUnpacked();
        Assert.Throws<InvalidDataException>(() => unpacker.Unpack(wrongChecksum, ref buffer));
        AssertNextBlockIsUnpacked();

        // These bytes were never compressed, so they do not begin like a gzip block.
        Assert.Throws<InvalidDataException>(() => unpacker.Unpack(content, ref buffer));
        // Three bytes are too short for a gzip block.
        Assert.Throws<InvalidDataException>(() => unpacker.Unpack(whole.AsSpan(0, 3), ref buffer));
        AssertNextBlockIsUnpacked();
        // The shortest possible block has no content. Without its last byte, it is too short, too.
        var shortestBlock = Compress([]);
        Assert.Throws<InvalidDataException>(() => unpacker.Unpack(shortestBlock.AsSpan(0..^1), ref buffer));
        AssertNextBlockIsUnpacked();

        Assert.Throws<InvalidDataException>(() => unpacker.Unpack(wrongLength, ref buffer));
        // The wrong length must not lead to a huge buffer. Gzip data can grow by a factor of at most 1032, and the unpacker adds one byte
        // to the buffer to recognise the end of a block.
        const int MaxGrowth = 1032;
        Assert.True(buffer.Length <= whole.Length * MaxGrowth + 1);
        AssertNextBlockIsUnpacked();

        void AssertNextBlockIsUnpacked() => Assert.Equal(content, buffer.AsSpan(0, unpacker.Unpack(whole, ref buffer)));
    }

    static byte[] Compress(byte[] content)
    {
        byte[]? packed = null;
        var length = MiscUtil.Compress(content, 0, content.Length, ref packed, hasHeader: true);
        return packed![..length];
    }
}
