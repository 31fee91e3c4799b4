namespace Trelm.Battle;

/// <summary>A dead soldier slides to a stop.</summary>
public sealed class InfantryStateDeadTow : FSMStateBase<InstancedInfantry>;
