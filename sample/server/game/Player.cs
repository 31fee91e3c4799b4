namespace Trelm.Sample.Server.Game;

/// <summary>
/// A player and the player's stock of supplies, fuel and steel. New supplies pile up over time, and join the stock when the player collects
/// them.
/// </summary>
sealed class Player(uint id, string name)
{
    /// <summary>Supplies that pile up in a second.</summary>
    const double SuppliesPerSecond = 4.0;

    /// <summary>The most supplies that can pile up before they are collected.</summary>
    const double MostWaiting = 2400.0;

    uint supplies = 12500, fuel = 3400, steel = 860;

    /// <summary>Time since which supplies have been piling up. A new player finds the supplies of five minutes.</summary>
    DateTime emptiedAt = DateTime.UtcNow - TimeSpan.FromMinutes(5);

    /// <summary>Time at which the player was last told how many supplies are waiting.</summary>
    DateTime toldAt;

    public uint Id => id;
    public string Name => name;

    /// <summary>The player's war. It starts when the player first opens the map, and pauses while nobody watches it.</summary>
    public War? War { get; set; }

    /// <summary>
    /// Adds the waiting supplies to the stock, but only as many as the player was last told. Those that have come since then keep waiting.
    /// </summary>
    public void Collect()
    {
        var waiting = LastToldWaiting;
        supplies += waiting;
        // Fuel and steel come with the supplies, but in smaller amounts.
        fuel += waiting / 4;
        steel += waiting / 20;
        // Supplies that have come since the player was last told keep waiting, so count from that time.
        emptiedAt = toldAt;
    }

    /// <summary>Builds the report of the stock and the waiting supplies.</summary>
    public Message Stores(DateTime now)
    {
        toldAt = now;
        return new Message(MessageKind.Stores).Add(supplies).Add(fuel).Add(steel).Add(LastToldWaiting);
    }

    /// <summary>The supplies that had piled up when the player was last told.</summary>
    uint LastToldWaiting => (uint)Math.Min((toldAt - emptiedAt).TotalSeconds * SuppliesPerSecond, MostWaiting);
}
