namespace Trelm.Battle;

/// <summary>A dead soldier flies.</summary>
public sealed class InfantryStateDeadParabola : FSMStateBase<InstancedInfantry>;
