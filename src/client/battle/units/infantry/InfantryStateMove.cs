namespace Trelm.Battle;

/// <summary>The soldier follows its way.</summary>
public sealed class InfantryStateMove : UnitStateMove<InstancedInfantry>;
