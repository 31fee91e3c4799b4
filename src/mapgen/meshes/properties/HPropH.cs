namespace HalfedgeDS;

/// <summary>The key to a value for each half-edge.</summary>
public sealed class HPropH<T>(string name = "<Unknown>", bool persistent = false) : PropertyH<T>(name, persistent);
