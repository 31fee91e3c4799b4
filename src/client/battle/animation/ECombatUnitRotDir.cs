namespace Trelm.Battle;

/// <summary>The side to which a lying soldier turns.</summary>
public enum ECombatUnitRotDir { None = 1, Left, Right }
