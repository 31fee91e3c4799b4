using System.Buffers.Binary;
using Trelm.Sample.Server.Game;

namespace Trelm.Tests;

/// <summary>Tests the stock of supplies that the sample's server keeps for each player.</summary>
public sealed class PlayerTests
{
    /// <param name="seconds">Seconds since the player was created. In this time, supplies pile up in the depot.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(3600)]      // The depot is full.
    public void Collecting_adds_the_reported_supplies_and_leaves_newer_ones_in_the_depot(int seconds)
    {
        var player = new Player(1, "Anna");
        var now = DateTime.UtcNow.AddSeconds(seconds);
        var (supplies, waiting) = ReportStores();

        // The player collects the reported supplies ten seconds later. The depot then contains only what has come since the report, which
        // is 4 supplies per second. This also applies if the depot was full before.
        now = now.AddSeconds(10);
        player.Collect();
        Assert.Equal((supplies + waiting, 10 * 4), ReportStores());

        // Reports to the player how many supplies the player has, and how many are waiting in the depot.
        (int Supplies, int Waiting) ReportStores()
        {
            // After the kind of the message (two bytes) come the supplies, fuel, steel and the waiting supplies, with four bytes each.
            var message = player.Stores(now).ToArray().AsSpan(2);
            return (BinaryPrimitives.ReadInt32BigEndian(message), BinaryPrimitives.ReadInt32BigEndian(message[12..]));
        }
    }
}
