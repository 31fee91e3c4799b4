using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class MathUtilsTests
{
    [Theory]
    [InlineData(1, 1, 1, 1)]
    [InlineData(5, 4, 8, 3)]
    [InlineData(8, 8, 8, 4)]
    [InlineData(1024, 1024, 1024, 11)]
    [InlineData(0, 0, 0, 1)]
    [InlineData(-7, 0, 0, 32)]
    public void Powers_of_two_around_a_number_and_its_number_of_bits_are_found(int n, int floor, int ceil, int index) =>
        Assert.Equal((floor, ceil, index), (MathUtils.FloorPowerOf2(n), MathUtils.CeilPowerOf2(n), MathUtils.IndexPowerOf2(n)));

    [Theory]
    [InlineData(10, 4, 12)]
    [InlineData(12, 4, 12)]
    [InlineData(-5, 4, -4)]
    [InlineData(7, 0, 0)]
    public void Numbers_are_rounded_up_to_a_multiple(int n, int b, int expected) => Assert.Equal(expected, MathUtils.CeilOf(n, b));

    [Fact]
    public void Hashes_and_packed_coordinates_keep_their_exact_values()
    {
        Assert.Equal((5381u, 177670u), (MathUtils.HashDJB(""), MathUtils.HashDJB("a")));
        Assert.Equal((97u, 97u * 13131 + 98), (MathUtils.HashBKDR("a"), MathUtils.HashBKDR("ab")));

        long s = 3 + 0x9E3779B9L, pair = s ^ ((s << 6) - 4 + (s >> 2) + 0x9E3779B9L);
        Assert.Equal(pair, MathUtils.HashCombine(3, -4));
        Assert.Equal((17 * 31 + 3) * 31 - 4, MathUtils.HashCombineSimple(3, -4));
        Assert.Equal(int.MinValue + 1L, MathUtils.HashCombineBit(0x8000, 1));

        Assert.Equal(131075, MathUtils.IndexFromOffset(3, 2));
        Assert.Equal(new Vector2(65535, 0), MathUtils.IndexToOffset(MathUtils.IndexFromOffset(-1, 0)));
        Assert.Equal(new Vector2(1, 65535), MathUtils.IndexToOffset(MathUtils.IndexFromOffset(1, -1)));
        Assert.Equal((1, int.MinValue, int.MinValue), (MathUtils.Bitmask(1), MathUtils.Bitmask(32), MathUtils.Bitmask(0)));
    }

    [Fact]
    public void Numbers_halfway_between_two_integers_are_rounded_to_the_even_one() =>
        Assert.Equal(new Vector4(0, 2, 2, 0), MathUtils.RoundToInt(new(0.5f, 1.5f, 2.5f, -0.5f)));

    [Theory]
    [InlineData(5, true, 3)]
    [InlineData(4, false, 3)]
    [InlineData(0, false, 1)]
    [InlineData(9, false, 5)]
    [InlineData(7, true, 4)]
    public void Binary_search_finds_an_element_or_the_index_at_which_to_insert_it(int val, bool found, int index)
    {
        int[] array = [99, 1, 3, 5, 7, -99];       // Only the four values in the middle are searched.
        Assert.Equal(found, MathUtils.BinarySearch(array, 1, 4, val, (x, y) => x - y, out var foundIndex));
        Assert.Equal(index, foundIndex);
        Assert.Equal(found, MathUtils.BinarySearch(array.ToList(), 1, 4, val, (x, y) => x - y, out foundIndex));
        Assert.Equal(index, foundIndex);
        Assert.False(MathUtils.BinarySearch(array, 1, 0, val, (x, y) => x - y, out foundIndex));
        Assert.Equal(0, foundIndex);
    }
}
