namespace Trelm.Battle;

/// <summary>Ids of the states that almost all kinds of figures have. These states have the same ids in each state machine.</summary>
public enum UnitState { Idle, IdleReset, Move, PrepareAttack, Attack, AttackMove, Dead }
