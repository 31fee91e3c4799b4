namespace Trelm.Sample.Server.Game;

/// <summary>All players who have logged in, and the ranking list, which contains only invented commanders.</summary>
sealed class World
{
    const int CommanderCount = 10_000;

    /// <summary>Id of the first player. Each further player gets the next number.</summary>
    const int FirstPlayerId = 100001;

    static readonly string[] firstNames =
        ["Iron", "Silent", "Northern", "Old", "Grey", "Red", "Swift", "Last", "Lucky", "Winter", "Amber", "Stone"];
    static readonly string[] lastNames = ["Falcon", "Wolf", "Harbour", "Lantern", "Bridge", "Anvil", "Raven", "Compass", "Tower", "Fox"];

    readonly Dictionary<string, Player> players = [];
    readonly Lock guard = new();

    /// <summary>Returns the player of an account. The first login creates the player.</summary>
    public Player Enter(string account)
    {
        lock (guard)
        {
            if (players.TryGetValue(account, out var known)) return known;
            var player = new Player((uint)(FirstPlayerId + players.Count), account);
            players.Add(account, player);
            return player;
        }
    }

    /// <summary>Builds the ranking list: names and strengths of the commanders, the strongest first.</summary>
    public Message Commanders()
    {
        var message = new Message(MessageKind.Commanders).Add(CommanderCount);
        for (var i = 0u; i < CommanderCount; i++)
        {
            // Each last name is used three times in a row, with different first names.
            var name = $"{firstNames[i % firstNames.Length]} {lastNames[i / 3 % lastNames.Length]}";
            // The strength falls quickly among the first commanders, and more slowly among the last.
            var strength = (uint)(986_400 * Math.Exp(i / -2_500.0));
            message.Add(name).Add(strength);
        }
        return message;
    }
}
