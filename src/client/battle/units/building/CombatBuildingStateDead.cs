namespace Trelm.Battle;

/// <summary>The building has fallen.</summary>
public sealed class CombatBuildingStateDead : FSMStateBase<CombatBuildingIns>;
