namespace HalfedgeDS;

/// <summary>The handle of a property that each face has.</summary>
public sealed class FPropH<T>(string name = "<Unknown>", bool persistent = false) : PropertyH<T>(name, persistent);
