using System.Buffers.Binary;
using Trelm.Sample.Server.Game;

namespace Trelm.Tests;

/// <summary>Tests the stock of supplies that the sample's server keeps for each player.</summary>
public sealed class PlayerTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(3600)]      // The depot is full.
    public void Collecting_adds_the_reported_supplies_and_leaves_newer_ones_in_the_depot(int seconds)
    {
        var player = new Player(1, "Anna");
        var now = DateTime.UtcNow.AddSeconds(seconds);
        var (supplies, waiting) = ReadStores();

        // The player collects ten seconds after this report. The 4 supplies of each of these seconds have not been reported, so they stay.
        now = now.AddSeconds(10);
        player.Collect();
        Assert.Equal((supplies + waiting, 40), ReadStores());

        (int Supplies, int Waiting) ReadStores()
        {
            // After the kind of the message (two bytes) come the supplies, fuel, steel and the waiting supplies, with four bytes each.
            var message = player.Stores(now).ToArray().AsSpan(2);
            return (BinaryPrimitives.ReadInt32BigEndian(message), BinaryPrimitives.ReadInt32BigEndian(message[12..]));
        }
    }
}
