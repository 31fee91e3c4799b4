using System.Buffers.Binary;
using Trelm.Sample.Server.Game;

namespace Trelm.Tests;

/// <summary>What the sample's server keeps for a player.</summary>
public sealed class PlayerTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(3600)]      // they have no more room
    public void The_depot_brings_as_much_as_it_says_and_the_rest_waits_on(int seconds)
    {
        var player = new Player(1, "Anna");
        var now = DateTime.UtcNow.AddSeconds(seconds);
        var (supplies, waiting) = Tell();
        now = now.AddSeconds(10);
        player.Collect();
        Assert.Equal((supplies + waiting, 40), Tell());

        (int Supplies, int Waiting) Tell()
        {
            var message = player.Stores(now).ToArray().AsSpan(2);
            return (BinaryPrimitives.ReadInt32BigEndian(message), BinaryPrimitives.ReadInt32BigEndian(message[12..]));
        }
    }
}
