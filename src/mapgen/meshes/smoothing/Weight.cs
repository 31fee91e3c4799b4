namespace HalfedgeDS.Smooth;

/// <summary>How much a vertex itself counts for its new place, and how much each neighbour.</summary>
public readonly record struct Weight(float first, float second);
