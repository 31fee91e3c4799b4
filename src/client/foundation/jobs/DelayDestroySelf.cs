namespace Trelm.Foundation;

/// <summary>Destroys its object some seconds after it has started.</summary>
public sealed class DelayDestroySelf : Component
{
    /// <summary>Seconds of game time.</summary>
    public float delayTime = 0.6f;

    float startTime;

    protected override void OnStarted() => startTime = Clock.GameTime;

    protected override void OnFrame()
    {
        if (Clock.GameTime - startTime > delayTime) Destroy(Object);
    }
}
