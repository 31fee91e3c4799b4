namespace Trelm.Foundation;

/// <summary>Quality feature for the number of effects that may exist at the same time. <c>EffectCtrlMgr</c> applies the limits.</summary>
public sealed class FeatureParticles : IFeature
{
    LevelTable<int> effectMinCounts = new(low: 100, middle: 150, high: 200, off: 100);
    LevelTable<int> effectMaxCounts = new(low: 300, middle: 400, high: 500, off: 300);

    public override FeatureType type => FeatureType.Particles;

    /// <summary>Highest number of effects while the game runs slowly.</summary>
    public int effectMinCount => effectMinCounts[level];

    /// <summary>Highest number of effects while the game reaches its frame rate.</summary>
    public int effectMaxCount => effectMaxCounts[level];

    /// <summary>
    /// Sets the highest number of effects while the game runs slowly, for each quality level. It takes effect when a level is applied the
    /// next time.
    /// </summary>
    public void SetEffectMinCount(int low, int middle, int high) => effectMinCounts = new(low, middle, high, off: low);

    /// <summary>
    /// Sets the highest number of effects while the game reaches its frame rate, for each quality level. It takes effect when a level is
    /// applied the next time.
    /// </summary>
    public void SetEffectMaxCount(int low, int middle, int high) => effectMaxCounts = new(low, middle, high, off: low);
}
