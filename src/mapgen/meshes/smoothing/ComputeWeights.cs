namespace HalfedgeDS.Smooth;

/// <summary>A rule for the weights of vertices by the number of their neighbours.</summary>
public abstract class ComputeWeights
{
    /// <summary>The number of neighbours that the last weight was for.</summary>
    public int valence { get; protected set; } = -1;

    /// <summary>The weights from the next number on. They go on where the last ones ended.</summary>
    public abstract IEnumerable<Weight> GetWeightIter(int maxValence);
}
