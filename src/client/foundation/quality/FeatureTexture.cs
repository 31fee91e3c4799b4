namespace Trelm.Foundation;

/// <summary>
/// Quality feature for the resolution of textures. Its level is applied only once per run, because a change reloads every texture.
/// </summary>
public sealed class FeatureTexture : IFeature
{
    LevelTable<int> textureQualities = new(low: 1, middle: 0, high: 0, off: 0);

    public override FeatureType type => FeatureType.Texture;

    /// <summary>Number of the largest mip levels that are left out. Each of them halves the resolution of all textures.</summary>
    public int textureQuality => textureQualities[level];

    /// <summary>Frame in which a level was last applied, or -1 before that.</summary>
    public int frameIdx { get; private set; } = -1;

    /// <summary>
    /// Sets the <see cref="textureQuality"/> of each level. It takes effect with the next call of <see cref="IFeature.ToggleFeature"/> in
    /// which <c>force</c> is true.
    /// </summary>
    public void SetTextureQuality(int low, int middle, int high) => textureQualities.Set(low, middle, high);

    /// <summary>Applies the first level that is set. Later ones are ignored, unless they are forced.</summary>
    public override void OnLevelToggled(FeatureLevel lv, bool force)
    {
        if (frameIdx >= 0 && !force) return;
        frameIdx = Clock.Frame;
        level = lv;
        Texture.SkippedMipLevels = textureQuality;
    }
}
