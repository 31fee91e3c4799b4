namespace HalfedgeDS.Smooth;

/// <summary>
/// Computes the weights with which a vertex and its neighbours are averaged to smooth a mesh. They depend on the number of neighbours (the
/// valence).
/// </summary>
public abstract class ComputeWeights
{
    /// <summary>The number of neighbours for which the last weight was computed.</summary>
    public int valence { get; protected set; } = -1;

    /// <summary>
    /// Returns the weights with which a vertex and its neighbours are averaged: first for a vertex without neighbours, then for one
    /// neighbour, and so on up to a maximum. Each weight is returned only once: a second call continues where the first one has ended.
    /// </summary>
    public abstract IEnumerable<Weight> GetWeightIter(int maxValence);
}
