namespace Trelm.Battle;

/// <summary>
/// A reference to a figure. Figures are pooled, so their objects are reused. This reference notices that by comparing the figure's ids with
/// those at the time of its creation.
/// </summary>
public readonly struct FigureRef(InstancedCombatUnit unit)
{
    /// <summary>The ids of the figure when this reference was created.</summary>
    readonly (uint, uint, uint) ids = (unit.ownerId, unit.uniqueId, unit.id);

    /// <summary>The figure, or null when its object was reused for another one.</summary>
    public InstancedCombatUnit? Unit => unit is not null && ids == (unit.ownerId, unit.uniqueId, unit.id) ? unit : null;
}
