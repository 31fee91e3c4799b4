namespace Trelm.Battle;

/// <summary>The truck brings the gun where a scene needs it.</summary>
public sealed class TowedArtilleryStatePerform : FSMStateBase<InstancedTowedArtillery>;
