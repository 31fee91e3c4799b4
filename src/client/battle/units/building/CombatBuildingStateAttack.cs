namespace Trelm.Battle;

/// <summary>The building fires.</summary>
public sealed class CombatBuildingStateAttack : FSMStateBase<CombatBuildingIns>;
