namespace Trelm.Foundation;

/// <summary>How many effects may live at once; the effect budget listens.</summary>
public sealed class FeatureParticles : IFeature
{
    LevelTable<int> effectMinCounts = new(100, 150, 200, off: 100);
    LevelTable<int> effectMaxCounts = new(300, 400, 500, off: 300);

    public override FeatureType type => FeatureType.Particles;

    /// <summary>The limits for a slow and for a fast device.</summary>
    public int effectMinCount => effectMinCounts[level];

    /// <inheritdoc cref="effectMinCount"/>
    public int effectMaxCount => effectMaxCounts[level];

    /// <summary>Counts from the next toggle.</summary>
    public void SetEffectMinCount(int low, int middle, int high) => effectMinCounts = new(low, middle, high, off: low);

    /// <inheritdoc cref="SetEffectMinCount"/>
    public void SetEffectMaxCount(int low, int middle, int high) => effectMaxCounts = new(low, middle, high, off: low);
}
