namespace Trelm.Sample.Server.Game;

/// <summary>Who takes part in the war. Its relation to the player is also its number in the client's signs: 0 own, 1 enemy, 2 ally, 3 nobody's.</summary>
sealed record Side(uint Id, string Name, uint Relation, uint Color)
{
    public const uint Own = 0, Enemy = 1, Ally = 2, Neutral = 3;

    public bool IsFoe(Side other) => other != this && (Relation, other.Relation) is not ((Own, Ally) or (Ally, Own));
}
