namespace HalfedgeDS;

/// <summary>The handle of a property that each half-edge has.</summary>
public sealed class HPropH<T>(string name = "<Unknown>", bool persistent = false) : PropertyH<T>(name, persistent);
