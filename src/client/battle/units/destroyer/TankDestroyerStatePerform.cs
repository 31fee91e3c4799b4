namespace Trelm.Battle;

/// <summary>The tank destroyer drives to a given position and stays there.</summary>
public sealed class TankDestroyerStatePerform : UnitStatePerform<InstancedTankDestroyer>;
