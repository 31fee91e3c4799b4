namespace Trelm.Battle;

/// <summary>The soldier follows its path.</summary>
public sealed class InfantryStateMove : UnitStateMove<InstancedInfantry>;
