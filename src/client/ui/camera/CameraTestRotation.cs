namespace Trelm.UI;

/// <summary>Circles the scene's origin and looks at it.</summary>
public sealed class CameraTestRotation : Component
{
    /// <summary>Degrees a second.</summary>
    public float speed;

    protected override void OnStarted() => LookAtOrigin();

    protected override void OnFrame()
    {
        Transform.Position = Vector3.Transform(Transform.Position, Rotation.AngleAxis(speed * Clock.Delta, Vector3.UnitY));
        LookAtOrigin();
    }

    void LookAtOrigin() => Transform.Rotation = Rotation.Look(-Transform.Position);
}
