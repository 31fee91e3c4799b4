using Trelm.Map;

namespace Trelm.Tests;

public sealed class HexagonTests
{
    [Theory]
    [InlineData(0, 0, 0, 0, 0)]
    [InlineData(0, 0, -1, 1, 1)]    // odd rows stand half a node further right
    [InlineData(0, 0, 1, 1, 2)]
    [InlineData(0, 1, 1, 2, 1)]
    [InlineData(2, 3, 5, 7, 5)]
    [InlineData(0, -1, 0, -2, 1)]
    public void Nodes_are_as_far_apart_as_the_steps_between_them(int ax, int ay, int bx, int by, int steps)
    {
        Assert.Equal(steps, Hexagon.DistanceROffset(new(ax, ay), new(bx, by)));
        Assert.Equal(steps, Hexagon.DistanceROffset(new(bx, by), new(ax, ay)));
    }
}
