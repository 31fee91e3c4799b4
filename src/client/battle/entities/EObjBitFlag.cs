namespace Trelm.Battle;

/// <summary>Flags that tell whether a unit takes part in a rally or waits for one. None is not 0, but has a bit of its own.</summary>
[Exposed]
public enum EObjBitFlag { None = 1, Rally = 2, RallyWait = 4 }
