namespace Trelm.Battle;

/// <summary>How a unit of the map takes part in a rally.</summary>
[Exposed]
public enum EObjBitFlag { None = 1, Rally = 2, RallyWait = 4 }
