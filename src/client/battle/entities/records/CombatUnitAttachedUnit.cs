namespace Trelm.Battle;

/// <summary>A figure that rides on another.</summary>
[Exposed]
public sealed class CombatUnitAttachedUnit
{
    public int armyId;

    /// <summary>Where it sits.</summary>
    public int dummyPointSlot;
}
