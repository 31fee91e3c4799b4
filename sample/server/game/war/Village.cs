namespace Trelm.Sample.Server.Game;

/// <summary>A village and whose it is.</summary>
/// <param name="id">From 1 on, in the map's order.</param>
sealed class Village(uint id, int node, int level, string name)
{
    public uint Id => id;
    public int Node => node;
    public int Level => level;
    public string Name => name;

    public Side? Owner { get; set; }

    /// <summary>Its side is ruled from here: it can't be taken.</summary>
    public bool IsBase { get; init; }

    /// <summary>The army that is near and wants to take the village; null while there is none.</summary>
    public Army? Attacker { get; set; }

    /// <summary>Seconds that the attacker has stood here.</summary>
    public float Siege { get; set; }
}
