namespace Trelm.Battle;

/// <summary>How much of a building burns.</summary>
public enum ShowFireFxType { None, Small, Large }
