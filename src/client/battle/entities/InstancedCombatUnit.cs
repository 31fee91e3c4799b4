namespace Trelm.Battle;

/// <summary>One animated figure of a troop. Nothing of it is built yet but its place in the registry.</summary>
public class InstancedCombatUnit;
