namespace Trelm.Sample.Server.Game;

/// <summary>A player's supplies, which fill up as time goes by and are the player's once collected.</summary>
sealed class Player(uint id, string name)
{
    /// <summary>Units a second, and how many fit until somebody collects them.</summary>
    const double Rate = 4.0, Room = 2400.0;

    uint supplies = 12500, fuel = 3400, steel = 860;
    DateTime collected = DateTime.UtcNow - TimeSpan.FromMinutes(5);

    public uint Id => id;
    public string Name => name;

    /// <summary>Begins when the player first opens the map, and waits while nobody looks.</summary>
    public War? War { get; set; }

    public void Collect()
    {
        var waiting = Waiting;
        supplies += waiting;
        fuel += waiting / 4;
        steel += waiting / 20;
        collected = DateTime.UtcNow;
    }

    public Message Stores() => new Message(MessageKind.Stores).Add(supplies).Add(fuel).Add(steel).Add(Waiting);

    uint Waiting => (uint)Math.Min((DateTime.UtcNow - collected).TotalSeconds * Rate, Room);
}
