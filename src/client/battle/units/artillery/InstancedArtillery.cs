namespace Trelm.Battle;

/// <summary>A self-propelled gun with its crew.</summary>
public sealed class InstancedArtillery : InstancedCombatUnit
{
    /// <summary>Lent from set-up to release.</summary>
    internal ArtilleryFSM m_ArtilleryFSM = null!;
}
