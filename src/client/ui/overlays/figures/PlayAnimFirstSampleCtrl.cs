namespace Trelm.UI;

/// <summary>Shows the first picture of what plays on its object at once, not a frame later. It stands after the animation in its template.</summary>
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
