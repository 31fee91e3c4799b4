namespace Trelm.Battle;

/// <summary>The soldier walks to a given position and stays there.</summary>
public sealed class InfantryStatePerform : UnitStatePerform<InstancedInfantry>;
