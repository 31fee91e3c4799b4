namespace Trelm.Sample.Tour;

/// <summary>Simulates a gyroscope on machines without one, as if the device were held in a slightly swaying hand.</summary>
sealed class SwayingHand : Component
{
    /// <summary>How far the device turns to each side about its x and y axes, in radians.</summary>
    public Vector2 reach = new(0.2f, 0.3f);

    /// <summary>Seconds in which the device turns there and back, about its x and y axes.</summary>
    public Vector2 period = new(3.1f, 4.3f);

    protected override void OnCreated() => Gyroscope.Simulated = () =>
    {
        Vector3 rotationRate = new(RotationRate(reach.X, period.X), RotationRate(reach.Y, period.Y), 0f);
        return (Quaternion.Identity, rotationRate);
    };

    protected override void OnDestroyed() => Gyroscope.Simulated = null;

    /// <summary>
    /// Returns how fast the device turns now, in radians per second. Its angle follows a sine wave, so the speed is the derivative of this
    /// wave.
    /// </summary>
    static float RotationRate(float reach, float period)
    {
        var frequency = MathF.Tau / period;
        return reach * frequency * MathF.Cos(Clock.GameTime * frequency);
    }
}
