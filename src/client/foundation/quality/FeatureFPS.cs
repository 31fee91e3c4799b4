namespace Trelm.Foundation;

/// <summary>Quality feature for the frame rate that the game aims for.</summary>
public sealed class FeatureFPS : IFeature
{
    LevelTable<int> targetFPS = new(30, 30, 60, off: 0);

    public override FeatureType type => FeatureType.FPS;

    public void SetTargetFPS(int low, int middle, int high)
    {
        targetFPS.Set(low, middle, high);
        ToggleFeature(level, true);
    }

    /// <summary>Applies the frame rate of the level. The level Off leaves the current frame rate as it is.</summary>
    public override void OnLevelToggled(FeatureLevel lv, bool force)
    {
        base.OnLevelToggled(lv, force);
        if (lv == FeatureLevel.Off) return;
        App.TargetFrameRate = targetFPS[lv];
        Screen.SwapInterval = 0;
    }
}
