namespace Trelm.Hexagons;

/// <summary>The phases of a frame in which the components of a group can be ticked.</summary>
[Flags]
public enum UpdateType { None = 0, Update = 1, LateUpdate = 2 }
