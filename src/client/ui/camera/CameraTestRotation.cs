namespace Trelm.UI;

/// <summary>Moves its object in a circle around the origin of the scene, always facing the origin.</summary>
public sealed class CameraTestRotation : Component
{
    /// <summary>Degrees per second.</summary>
    public float speed;

    protected override void OnStarted() => LookAtOrigin();

    protected override void OnFrame()
    {
        Transform.Position = Vector3.Transform(Transform.Position, Rotation.AngleAxis(speed * Clock.Delta, Vector3.UnitY));
        LookAtOrigin();
    }

    void LookAtOrigin() => Transform.Rotation = Rotation.Look(-Transform.Position);
}
