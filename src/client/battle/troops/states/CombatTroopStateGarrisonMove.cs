namespace Trelm.Battle;

/// <summary>The troop changes its place in the garrison.</summary>
public sealed class CombatTroopStateGarrisonMove : FSMStateBase<CombatTroopIns>;
