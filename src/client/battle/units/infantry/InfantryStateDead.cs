namespace Trelm.Battle;

/// <summary>The soldier is hit for the last time.</summary>
public sealed class InfantryStateDead : FSMStateBase<InstancedInfantry>;
