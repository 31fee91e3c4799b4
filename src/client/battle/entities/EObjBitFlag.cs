namespace Trelm.Battle;

/// <summary>Whether a unit takes part in a rally or waits for one.</summary>
[Exposed]
public enum EObjBitFlag { None = 1, Rally = 2, RallyWait = 4 }
