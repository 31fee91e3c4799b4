namespace Trelm.Foundation;

/// <summary>The resolution of textures. It is set once a run, since a change loads every texture anew.</summary>
public sealed class FeatureTexture : IFeature
{
    LevelTable<int> textureQualities = new(1, 0, 0, off: 0);

    public override FeatureType type => FeatureType.Texture;

    /// <summary>How many of the finest mip levels are left out.</summary>
    public int textureQuality => textureQualities[level];

    /// <summary>The frame in which it was last applied, -1 before.</summary>
    public int frameIdx { get; private set; } = -1;

    /// <summary>Counts from the next forced toggle.</summary>
    public void SetTextureQuality(int low, int middle, int high) => textureQualities.Set(low, middle, high);

    public override void OnLevelToggled(FeatureLevel lv, bool force)
    {
        if (frameIdx >= 0 && !force) return;
        frameIdx = Clock.Frame;
        level = lv;
        Texture.MasterLimit = textureQuality;
    }
}
