namespace Trelm.Foundation;

/// <summary>Destroys its own object some time after the start.</summary>
public sealed class DelayDestroySelf : Component
{
    /// <summary>Delay in seconds of game time.</summary>
    public float delayTime = 0.6f;

    float startTime;

    protected override void OnStarted() => startTime = Clock.GameTime;

    protected override void OnFrame()
    {
        if (Clock.GameTime - startTime > delayTime) Destroy(Object);
    }
}
