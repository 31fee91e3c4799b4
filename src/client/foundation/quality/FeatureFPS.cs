namespace Trelm.Foundation;

/// <summary>Quality feature for the frame rate that the game aims for.</summary>
public sealed class FeatureFPS : IFeature
{
    LevelTable<int> targetFPS = new(low: 30, middle: 30, high: 60, off: 0);

    public override FeatureType type => FeatureType.FPS;

    /// <summary>Sets the value of each level, and applies that of the current level at once.</summary>
    public void SetTargetFPS(int low, int middle, int high)
    {
        targetFPS.Set(low, middle, high);
        ToggleFeature(level, force: true);
    }

    /// <summary>Applies the frame rate of the level. The level Off leaves the current frame rate as it is.</summary>
    public override void OnLevelToggled(FeatureLevel lv, bool force)
    {
        base.OnLevelToggled(lv, force);
        if (lv == FeatureLevel.Off) return;
        App.TargetFrameRate = targetFPS[lv];
        // Waiting for the refreshes of the screen would change the frame rate. The value 0 switches this off.
        Screen.SwapInterval = 0;
    }
}
