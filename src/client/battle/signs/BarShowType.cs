namespace Trelm.Battle;

/// <summary>Selects what the bar above a troop mainly shows: the army or its officer.</summary>
public enum BarShowType { Army = 1, Officer }
