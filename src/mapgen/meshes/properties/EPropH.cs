namespace HalfedgeDS;

/// <summary>The handle of a property that each edge has.</summary>
public sealed class EPropH<T>(string name = "<Unknown>", bool persistent = false) : PropertyH<T>(name, persistent);
