namespace Trelm.Battle;

/// <summary>Ids of the states of a vehicle. Soldiers have the same ids up to Attack, and towed guns up to Move.</summary>
public enum UnitState { Idle, IdleReset, Move, PrepareAttack, Attack, AttackMove, Dead }
