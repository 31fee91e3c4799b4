namespace Trelm.Battle;

/// <summary>The soldier goes where a scene needs it.</summary>
public sealed class InfantryStatePerform : UnitStatePerform<InstancedInfantry>;
