namespace Trelm.Battle;

/// <summary>A direction seen from a figure's body.</summary>
public enum ECombatUnitDir { None, Forward, Backward, Left, Right }
