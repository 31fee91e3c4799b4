namespace Trelm.Battle;

/// <summary>The troop appears elsewhere.</summary>
public sealed class CombatTroopStateTeleport : FSMStateBase<CombatTroopIns>;
