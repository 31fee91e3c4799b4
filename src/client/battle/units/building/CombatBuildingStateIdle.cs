namespace Trelm.Battle;

/// <summary>The building is at peace.</summary>
public sealed class CombatBuildingStateIdle : FSMStateBase<CombatBuildingIns>;
