namespace HalfedgeDS;

/// <summary>The key to a value for each edge.</summary>
public sealed class EPropH<T>(string name = "<Unknown>", bool persistent = false) : PropertyH<T>(name, persistent);
