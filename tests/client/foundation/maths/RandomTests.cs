using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class RandomTests
{
    [Fact]
    public void The_random_sequence_stays_the_same_because_maps_depend_on_it()
    {
        // The expected numbers belong to this seed.
        const uint Seed = 2134026707;
        MathUtils.Random random = new(Seed);
        uint[] first = [random.GetUint(), random.GetUint(), random.GetUint()];
        Assert.Equal([3521345578, 988901565, 503758010], first);
        random.Reset();
        Assert.Equal(first[0], random.GetUint());

        // The shared generator gives the same sequence.
        MathUtils.Random.InitSeed(Seed);
        Assert.Equal(first[0], MathUtils.Random.Uint());

        // GetRandomInt is not part of the sequence: its result depends only on its argument.
        Assert.Equal(1943057712, MathUtils.Random.GetRandomInt(0));
    }

    [Fact]
    public void The_largest_random_integer_becomes_exactly_one()
    {
        // The factor is the next number above 2^-23, which has the bits 0x34000000. The largest integer has 23 bits.
        Assert.Equal(0x34000001u, BitConverter.SingleToUInt32Bits(MathUtils.Random.floatScale));
        Assert.Equal(1f, 0x7FFFFF * MathUtils.Random.floatScale);
        Assert.True(0x7FFFFE * MathUtils.Random.floatScale < 1f);
    }

    [Fact]
    public void Random_numbers_stay_inside_the_requested_range()
    {
        MathUtils.Random random = new(7);
        var results = Enumerable.Range(0, 1000).Select(_ => random.GetRange(-3, 3)).ToHashSet();
        Assert.Equal([-3, -2, -1, 0, 1, 2], results.Order());
        Assert.Equal(5, random.GetRange(5, 5));
        Assert.All(Enumerable.Range(0, 1000), _ => Assert.InRange(random.GetRange(2f, 3f), 2f, 3f));
    }
}
