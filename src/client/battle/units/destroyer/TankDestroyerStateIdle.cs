namespace Trelm.Battle;

/// <summary>The tank destroyer stands in its place.</summary>
public sealed class TankDestroyerStateIdle : UnitStateIdle<InstancedTankDestroyer>;
