using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class MathUtilsTests
{
    [Theory]
    [InlineData(1, 1, 1, 1)]
    [InlineData(5, 4, 8, 3)]
    [InlineData(8, 8, 8, 4)]
    [InlineData(1024, 1024, 1024, 11)]
    [InlineData(0, 0, 0, 1)]        // For numbers that are not positive, both powers are 0.
    [InlineData(-7, 0, 0, 32)]
    public void Powers_of_two_around_a_number_and_its_number_of_bits_are_found(int n, int floor, int ceil, int index) =>
        Assert.Equal((floor, ceil, index), (MathUtils.FloorPowerOf2(n), MathUtils.CeilPowerOf2(n), MathUtils.IndexPowerOf2(n)));

    [Theory]
    [InlineData(10, 4, 12)]
    [InlineData(12, 4, 12)]
    [InlineData(-5, 4, -4)]
    [InlineData(7, 0, 0)]       // The only multiple of 0 is 0.
    public void Numbers_are_rounded_up_to_a_multiple(int n, int b, int expected) => Assert.Equal(expected, MathUtils.CeilOf(n, b));

    [Fact]
    public void Hashes_and_packed_coordinates_keep_their_exact_values()
    {
        // The hash of a text starts with 5381 or 0. For each character, it is multiplied by 33 or 13131, and the character is added.
        Assert.Equal((5381u, 5381u * 33 + 'a'), (MathUtils.HashDJB(""), MathUtils.HashDJB("a")));
        Assert.Equal(((uint)'a', 'a' * 13131u + 'b'), (MathUtils.HashBKDR("a"), MathUtils.HashBKDR("ab")));

        // HashCombine mixes the second number into the hash of the first one.
        const int First = 3, Second = -4;
        const long GoldenRatio = 0x9E3779B9;
        const long HashOfFirst = First + GoldenRatio;
        const long HashOfBoth = HashOfFirst ^ (Second + GoldenRatio + (HashOfFirst << 6) + (HashOfFirst >> 2));
        Assert.Equal(HashOfBoth, MathUtils.HashCombine(First, Second));
        // HashCombineSimple gives the same result as starting with 17, and multiplying by 31 before each number is added.
        Assert.Equal((17 * 31 + First) * 31 + Second, MathUtils.HashCombineSimple(First, Second));
        // The first number is shifted to the upper 16 bits. Its highest bit becomes the sign.
        Assert.Equal(int.MinValue + 1L, MathUtils.HashCombineBit(0x8000, 1));

        // Coordinates are packed into 16 bits each, with y in the upper ones. A packed -1 is read as the highest number.
        const int Highest = (1 << 16) - 1;
        Assert.Equal((2 << 16) + 3, MathUtils.IndexFromOffset(3, 2));
        Assert.Equal(new Vector2(Highest, 0), MathUtils.IndexToOffset(MathUtils.IndexFromOffset(-1, 0)));
        Assert.Equal(new Vector2(1, Highest), MathUtils.IndexToOffset(MathUtils.IndexFromOffset(1, -1)));

        // Bitmask(n) sets only bit n, counted from 1, so it returns 1 << (n - 1). Bit 32 is the sign. A shift by -1 has the same effect as
        // a shift by 31, so Bitmask(0) returns the same as Bitmask(32).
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
        // Only the four values in the middle are searched.
        int[] array = [99, 1, 3, 5, 7, -99];
        Assert.Equal(found, MathUtils.BinarySearch(array, index: 1, length: 4, val, (x, y) => x - y, out var foundIndex));
        Assert.Equal(index, foundIndex);
        Assert.Equal(found, MathUtils.BinarySearch(array.ToList(), index: 1, length: 4, val, (x, y) => x - y, out foundIndex));
        Assert.Equal(index, foundIndex);

        // In an empty range, nothing is found, and the index is 0 instead of the start of the range.
        Assert.False(MathUtils.BinarySearch(array, index: 1, length: 0, val, (x, y) => x - y, out foundIndex));
        Assert.Equal(0, foundIndex);
    }
}
