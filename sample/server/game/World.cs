namespace Trelm.Sample.Server.Game;

/// <summary>All players who have logged in, and the ranking list, which contains only invented commanders.</summary>
sealed class World
{
    const int MadeUp = 10_000;

    static readonly string[] first = ["Iron", "Silent", "Northern", "Old", "Grey", "Red", "Swift", "Last", "Lucky", "Winter", "Amber", "Stone"];
    static readonly string[] second = ["Falcon", "Wolf", "Harbour", "Lantern", "Bridge", "Anvil", "Raven", "Compass", "Tower", "Fox"];

    readonly Dictionary<string, Player> players = [];
    readonly Lock guard = new();

    /// <summary>Returns the player of an account. The first login creates the player.</summary>
    public Player Enter(string account)
    {
        lock (guard)
        {
            if (!players.TryGetValue(account, out var player)) players[account] = player = new((uint)(100001 + players.Count), account);
            return player;
        }
    }

    /// <summary>Builds the ranking list: names and strengths of the commanders, the strongest first.</summary>
    public Message Commanders()
    {
        var message = new Message(MessageKind.Commanders).Add(MadeUp);
        for (var i = 0u; i < MadeUp; i++)
            message.Add($"{first[i % first.Length]} {second[i / 3 % second.Length]}").Add((uint)(986_400 * Math.Exp(i / -2_500.0)));
        return message;
    }
}
