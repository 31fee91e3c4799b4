namespace Trelm.UI;

/// <summary>Spins its object about the upright axis.</summary>
public sealed class Rotate : Component
{
    const float DegreesPerSecond = 100f;

    /// <summary>Kept apart from the object, which would bring other angles back.</summary>
    Vector3 angle;

    protected override void OnStarted() => angle = Transform.Euler;

    protected override void OnFrame()
    {
        angle.Y += DegreesPerSecond * Clock.Delta;
        Transform.Euler = angle;
    }
}
