namespace Trelm.Battle;

/// <summary>A direction relative to where the body of a figure points.</summary>
public enum ECombatUnitDir { None, Forward, Backward, Left, Right }
