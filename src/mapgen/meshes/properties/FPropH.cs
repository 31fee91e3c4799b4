namespace HalfedgeDS;

/// <summary>The key to a value for each face.</summary>
public sealed class FPropH<T>(string name = "<Unknown>", bool persistent = false) : PropertyH<T>(name, persistent);
