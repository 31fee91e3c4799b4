namespace Trelm.Sample.Tour;

/// <summary>A gyroscope for machines without one: the device sways as if somebody held it.</summary>
sealed class SwayingHand : Component
{
    /// <summary>Radians to each side, and seconds for once there and back, about x and y.</summary>
    public Vector2 reach = new(0.2f, 0.3f), period = new(3.1f, 4.3f);

    protected override void OnCreated() => Gyroscope.Simulated = () => (Quaternion.Identity, new(Rate(reach.X, period.X), Rate(reach.Y, period.Y), 0f));
    protected override void OnDestroyed() => Gyroscope.Simulated = null;

    static float Rate(float reach, float period)
    {
        var speed = MathF.Tau / period;
        return reach * speed * MathF.Cos(Clock.GameTime * speed);
    }
}
