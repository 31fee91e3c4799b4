using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class FastBinaryReaderTests
{
    [Fact]
    public void Numbers_of_every_size_are_read_like_by_a_normal_binary_reader()
    {
        MemoryStream stream = new();
        BinaryWriter writer = new(stream);
        writer.Write(true);
        writer.Write((sbyte)-2);
        writer.Write((short)-300);
        writer.Write((ushort)65000);
        writer.Write(-70000);
        writer.Write(4000000000);
        writer.Write(1.5f);
        // The byte 233 is read as the character "é", and the others as two numbers with 16 bits.
        writer.Write(new byte[] { 233, 1, 2, 3, 4 });
        BinaryReader reader = new FastBinaryReader(stream.GetBuffer(), (int)stream.Length);

        Assert.True(reader.ReadBoolean());
        Assert.Equal(-2, reader.ReadSByte());
        Assert.Equal((-300, 65000), (reader.ReadInt16(), reader.ReadUInt16()));
        Assert.Equal((-70000, 4000000000), (reader.ReadInt32(), reader.ReadUInt32()));
        Assert.Equal(1.5f, reader.ReadSingle());
        Assert.Equal('é', reader.ReadChar());
        Assert.Equal([0x0201, 0x0403], ((FastBinaryReader)reader).ReadUInt16s(2));
    }

    [Fact]
    public void Reading_beyond_the_data_throws_an_exception_even_if_the_array_is_longer()
    {
        // The array has 20 bytes, but only the first 10 are valid. From index 7 on, three bytes are left, and an int needs four.
        FastBinaryReader reader = new(new byte[20], len: 10) { position = 7 };
        Assert.Throws<IndexOutOfRangeException>(() => reader.ReadInt32());
        // The position is now behind the first missing byte, which has the index 10.
        Assert.Equal(11, reader.position);

        // Failed reads of several values do not change the position.
        reader.position = 7;
        Assert.ThrowsAny<ArgumentException>(() => reader.ReadBytes(4));
        Assert.ThrowsAny<ArgumentException>(() => reader.ReadUInt16s(2));
        Assert.Equal(7, reader.position);
        Assert.Equal(3, reader.ReadBytes(3).Length);
        Assert.Empty(reader.ReadUInt16s(0));

        // The length must not exceed that of the array.
        Assert.ThrowsAny<ArgumentException>(() => new FastBinaryReader(new byte[3], len: 4));

        reader.Restart([5, 6], len: 1);
        Assert.Equal(5, reader.ReadByte());
        Assert.Throws<IndexOutOfRangeException>(() => reader.ReadByte());
    }

    /// <summary>The reader starts at the index 4, unless there is no data.</summary>
    [Theory]
    [InlineData(10, 5, 9)]
    [InlineData(10, 6, 9)]
    [InlineData(10, int.MaxValue, 9)]
    [InlineData(0, 3, 0)]
    public void Skipping_stops_at_the_last_byte_of_the_data(int length, int skip, int expected)
    {
        FastBinaryReader reader = new(new byte[length], length) { position = length == 0 ? 0 : 4 };
        reader.SkipBytes(skip);
        Assert.Equal(expected, reader.position);
    }
}
