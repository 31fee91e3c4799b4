namespace Trelm.Battle;

/// <summary>Where a lying soldier turns to.</summary>
public enum ECombatUnitRotDir { None = 1, Left, Right }
