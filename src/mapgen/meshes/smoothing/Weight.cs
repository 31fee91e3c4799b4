namespace HalfedgeDS.Smooth;

/// <summary>The weights that determine the new position of a vertex.</summary>
/// <param name="first">Weight of the vertex itself.</param>
/// <param name="second">Weight of each of its neighbours.</param>
public readonly record struct Weight(float first, float second);
