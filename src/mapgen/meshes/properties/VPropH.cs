namespace HalfedgeDS;

/// <summary>The handle of a property that each vertex has.</summary>
public sealed class VPropH<T>(string name = "<Unknown>", bool persistent = false) : PropertyH<T>(name, persistent);
