namespace Trelm.Battle;

/// <summary>A unit on the map that the server knows by owner and id. Nothing of it is built yet but its place in the registry.</summary>
public class BaseUnit;
