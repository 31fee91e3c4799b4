namespace Trelm.Battle;

/// <summary>The light that runs over a figure.</summary>
public enum E_UnitScan { none, lvUp, hpRecover, max }
