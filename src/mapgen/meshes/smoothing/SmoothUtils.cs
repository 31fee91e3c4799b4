namespace HalfedgeDS.Smooth;

/// <summary>Contains the weights for smoothing, which all meshes share.</summary>
public static class SmoothUtils
{
    /// <summary>The highest number of neighbours that a vertex to smooth can have.</summary>
    const int MaxValence = 20;

    public static Weights<LoopComputeWeights> loopWeights => field ??= new(MaxValence);
}
