namespace HalfedgeDS.Smooth;

/// <summary>The weights that all meshes share.</summary>
public static class SmoothUtils
{
    /// <summary>No vertex may have more neighbours.</summary>
    const int MaxValence = 20;

    public static Weights<LoopComputeWeights> loopWeights => field ??= new(MaxValence);
}
