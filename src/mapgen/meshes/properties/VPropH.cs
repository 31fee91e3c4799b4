namespace HalfedgeDS;

/// <summary>The key to a value for each vertex.</summary>
public sealed class VPropH<T>(string name = "<Unknown>", bool persistent = false) : PropertyH<T>(name, persistent);
