namespace Trelm.Battle;

/// <summary>The tank destroyer fires as long as it has a target.</summary>
public sealed class TankDestroyerStateAttack : FSMStateBase<InstancedTankDestroyer>;
