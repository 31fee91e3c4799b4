namespace Trelm.Battle;

/// <summary>A figure that rides on another one, such as the crew of a gun.</summary>
[Exposed]
public sealed class CombatUnitAttachedUnit
{
    public int armyId;

    /// <summary>Slot of the <see cref="CombatUnitDummyPoint"/> where the figure sits.</summary>
    public int dummyPointSlot;
}
