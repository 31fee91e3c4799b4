namespace Trelm.Battle;

/// <summary>A reference to a figure that notices when the figure's object was returned to its pool and reused for another one.</summary>
public readonly struct FigureRef(InstancedCombatUnit unit)
{
    readonly (uint, uint, uint) ids = (unit.ownerId, unit.uniqueId, unit.id);

    /// <summary>The figure, or null when its object was reused for another one.</summary>
    public InstancedCombatUnit? Unit => unit is not null && ids == (unit.ownerId, unit.uniqueId, unit.id) ? unit : null;
}
