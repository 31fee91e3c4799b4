namespace Trelm.Battle;

/// <summary>Why a band of light rises over a figure: after a level-up, or while the figure recovers hit points.</summary>
public enum E_UnitScan { none, lvUp, hpRecover, max }
