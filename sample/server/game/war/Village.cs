namespace Trelm.Sample.Server.Game;

/// <summary>A village and its owner.</summary>
/// <param name="id">Number of the village in the order of the map, from 1.</param>
sealed class Village(uint id, int node, int level, string name)
{
    public uint Id => id;
    public int Node => node;
    public int Level => level;
    public string Name => name;

    public Side? Owner { get; set; }

    /// <summary>True for the city from which a side is ruled. It can't be taken.</summary>
    public bool IsBase { get; init; }

    /// <summary>The army that is near and wants to take the village; null while there is none.</summary>
    public Army? Attacker { get; set; }

    /// <summary>Seconds for which the attackers have held their place at the village.</summary>
    public float Siege { get; set; }
}
