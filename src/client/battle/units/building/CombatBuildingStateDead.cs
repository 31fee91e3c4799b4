namespace Trelm.Battle;

/// <summary>The building is destroyed.</summary>
public sealed class CombatBuildingStateDead : FSMStateBase<CombatBuildingIns>;
