namespace Trelm.Battle;

/// <summary>The states that most kinds of figures share, by the same numbers.</summary>
public enum UnitState { Idle, IdleReset, Move, PrepareAttack, Attack, AttackMove, Dead }
