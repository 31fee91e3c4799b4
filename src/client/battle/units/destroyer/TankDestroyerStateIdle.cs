namespace Trelm.Battle;

/// <summary>The tank destroyer stands at its place in the troop.</summary>
public sealed class TankDestroyerStateIdle : UnitStateIdle<InstancedTankDestroyer>;
