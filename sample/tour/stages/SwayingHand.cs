namespace Trelm.Sample.Tour;

/// <summary>Simulates a gyroscope on machines without one, as if somebody held the device in a slightly swaying hand.</summary>
sealed class SwayingHand : Component
{
    /// <summary>
    /// How far the device turns to each side in radians, and how many seconds it takes to turn there and back, for the x and the y axis.
    /// </summary>
    public Vector2 reach = new(0.2f, 0.3f), period = new(3.1f, 4.3f);

    protected override void OnCreated() => Gyroscope.Simulated = () => (Quaternion.Identity, new(Rate(reach.X, period.X), Rate(reach.Y, period.Y), 0f));
    protected override void OnDestroyed() => Gyroscope.Simulated = null;

    static float Rate(float reach, float period)
    {
        var speed = MathF.Tau / period;
        return reach * speed * MathF.Cos(Clock.GameTime * speed);
    }
}
