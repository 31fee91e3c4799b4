namespace Trelm.Battle;

/// <summary>What the bar above a troop shows most of.</summary>
public enum BarShowType { Army = 1, Officer }
