namespace Trelm.Sample.Server.Game;

/// <summary>A party in the war.</summary>
/// <param name="Relation">How the party stands to the player: 0 for the player's own side, 1 for an enemy, 2 for an ally, 3 for a neutral
/// party.</param>
sealed record Side(uint Id, string Name, uint Relation, uint Color)
{
    public const uint Own = 0, Enemy = 1, Ally = 2, Neutral = 3;

    public bool IsFoe(Side other) => other != this && (Relation, other.Relation) is not ((Own, Ally) or (Ally, Own));
}
