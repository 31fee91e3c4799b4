namespace Trelm.Battle;

/// <summary>A figure as it was: its object may have come back from the pool as another one since.</summary>
public readonly struct FigureRef(InstancedCombatUnit unit)
{
    readonly (uint, uint, uint) ids = (unit.ownerId, unit.uniqueId, unit.id);

    /// <summary>Null once the object stands for somebody else.</summary>
    public InstancedCombatUnit? Unit => unit is not null && ids == (unit.ownerId, unit.uniqueId, unit.id) ? unit : null;
}
