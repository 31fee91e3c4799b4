namespace Trelm.Battle;

/// <summary>What the bar above a troop mainly shows: the army or its officer.</summary>
public enum BarShowType { Army = 1, Officer }
