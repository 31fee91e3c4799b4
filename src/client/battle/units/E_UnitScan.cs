namespace Trelm.Battle;

/// <summary>The moving light that is shown on a figure after a level-up or while it recovers hit points.</summary>
public enum E_UnitScan { none, lvUp, hpRecover, max }
