namespace Trelm.Battle;

/// <summary>States that most state machines of figures share. They have the same numbers there.</summary>
public enum UnitState { Idle, IdleReset, Move, PrepareAttack, Attack, AttackMove, Dead }
