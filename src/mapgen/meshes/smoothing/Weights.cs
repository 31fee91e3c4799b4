namespace HalfedgeDS.Smooth;

/// <summary>
/// The weights with which a vertex and its neighbours are averaged to smooth a mesh. The indexer takes the number of neighbours.
/// </summary>
public sealed class Weights<W> where W : ComputeWeights, new()
{
    readonly List<Weight> m_weights = [];

    public Weights(int maxValence) => Precompute(maxValence);

    public int Count => m_weights.Count;
    public Weight this[int valence] => m_weights[valence];

    public void Precompute(int maxValence)
    {
        m_weights.Clear();
        m_weights.AddRange(new W().GetWeightIter(maxValence));
    }

    public IEnumerable<Weight> GetWeight() => m_weights;
}
