namespace Trelm.Sample.Server.Game;

/// <summary>A player's supplies, which fill up as time goes by and are the player's once collected.</summary>
sealed class Player(uint id, string name)
{
    /// <summary>Units a second, and how many fit until somebody collects them.</summary>
    const double Rate = 4.0, Room = 2400.0;

    uint supplies = 12500, fuel = 3400, steel = 860;

    /// <summary>Since when they fill up, and when the player last heard how many wait.</summary>
    DateTime emptied = DateTime.UtcNow - TimeSpan.FromMinutes(5), told;

    public uint Id => id;
    public string Name => name;

    /// <summary>Begins when the player first opens the map, and waits while nobody looks.</summary>
    public War? War { get; set; }

    /// <summary>Brings as many as the player was told of; what has come since then waits on.</summary>
    public void Collect()
    {
        var waiting = Waiting;
        supplies += waiting;
        fuel += waiting / 4;
        steel += waiting / 20;
        emptied = told;
    }

    public Message Stores(DateTime now)
    {
        told = now;
        return new Message(MessageKind.Stores).Add(supplies).Add(fuel).Add(steel).Add(Waiting);
    }

    uint Waiting => (uint)Math.Min((told - emptied).TotalSeconds * Rate, Room);
}
