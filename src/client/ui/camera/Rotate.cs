namespace Trelm.UI;

/// <summary>Turns its object steadily about the vertical axis.</summary>
public sealed class Rotate : Component
{
    const float DegreesPerSecond = 100f;

    /// <summary>
    /// The current angles. They are stored here because the object can return other angles for the same rotation than those that were set.
    /// </summary>
    Vector3 angle;

    protected override void OnStarted() => angle = Transform.Euler;

    protected override void OnFrame()
    {
        angle.Y += DegreesPerSecond * Clock.Delta;
        Transform.Euler = angle;
    }
}
