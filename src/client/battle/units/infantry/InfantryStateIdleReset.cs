namespace Trelm.Battle;

/// <summary>The soldier returns to its place.</summary>
public sealed class InfantryStateIdleReset : UnitStateIdleReset<InstancedInfantry>;
