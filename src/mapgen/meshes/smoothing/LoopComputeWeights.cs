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

    static Weight Weigh(int neighbours)
    {
        if (neighbours == 0) return default;
        var t = 3.0 + 2.0 * Math.Cos((float)(2.0 * Math.PI / neighbours));
        var share = (40.0 - t * t) / 64.0;
        return new((float)(1.0 - share), (float)(share / neighbours));
    }
}
