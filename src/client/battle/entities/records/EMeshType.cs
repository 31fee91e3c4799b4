namespace Trelm.Battle;

/// <summary>Which part of a figure a mesh is.</summary>
public enum EMeshType { Body, Turret }
