namespace Trelm.Battle;

/// <summary>The part of a figure that a mesh shows.</summary>
public enum EMeshType { Body, Turret }
