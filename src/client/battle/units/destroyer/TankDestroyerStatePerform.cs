namespace Trelm.Battle;

/// <summary>The tank destroyer goes where a scene needs it.</summary>
public sealed class TankDestroyerStatePerform : UnitStatePerform<InstancedTankDestroyer>;
