namespace Trelm.Battle;

/// <summary>The soldier returns to its place in the troop.</summary>
public sealed class InfantryStateIdleReset : UnitStateIdleReset<InstancedInfantry>;
