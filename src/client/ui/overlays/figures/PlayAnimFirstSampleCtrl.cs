namespace Trelm.UI;

/// <summary>
/// Shows the first pose of a running animation as soon as its object is enabled, instead of one frame later. In the template, this
/// component must come after the <see cref="Animation"/>, which has to start first.
/// </summary>
public sealed class PlayAnimFirstSampleCtrl : Component
{
    protected override void OnEnabled()
    {
        if (Get<Animation>() is not { } animation) return;
        foreach (var state in animation.States)
            if (state.IsPlaying) state.Time = 0f;
        animation.Sample();
    }
}
