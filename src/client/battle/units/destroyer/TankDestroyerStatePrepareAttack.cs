namespace Trelm.Battle;

/// <summary>The tank destroyer looks for a target and turns to it.</summary>
public sealed class TankDestroyerStatePrepareAttack : FSMStateBase<InstancedTankDestroyer>;
