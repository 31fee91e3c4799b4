namespace HalfedgeDS.Smooth;

/// <summary>Computes the weights for Loop subdivision, a method to refine and smooth triangle meshes.</summary>
public sealed class LoopComputeWeights : ComputeWeights
{
    public override IEnumerable<Weight> GetWeightIter(int maxValence)
    {
        while (valence < maxValence)
        {
            valence++;
            yield return Weigh(valence);
        }
    }

    /// <summary>Returns the weights for a vertex with the given number of neighbours, by the formula of Loop subdivision.</summary>
    static Weight Weigh(int neighbours)
    {
        if (neighbours == 0) return default;
        var t = 3.0 + 2.0 * Math.Cos((float)(2.0 * Math.PI / neighbours));
        // This formula of Loop subdivision gives the share of all neighbours together. The vertex itself has the rest.
        var share = (40.0 - t * t) / 64.0;
        return new((float)(1.0 - share), (float)(share / neighbours));
    }
}
