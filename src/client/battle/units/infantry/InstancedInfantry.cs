namespace Trelm.Battle;

/// <summary>A soldier.</summary>
public sealed class InstancedInfantry : InstancedCombatUnit
{
    /// <summary>Lent from set-up to release.</summary>
    internal InfantryFSM m_InfantryFSM = null!;

    /// <summary>From the soldier to the last shot that hit the ground beside it; it is thrown along this.</summary>
    [NotExposed] public Vector3 m_shellPos = Vector3.UnitZ;
}
