namespace Trelm.Battle;

/// <summary>The size of the fire on a building.</summary>
public enum ShowFireFxType { None, Small, Large }
