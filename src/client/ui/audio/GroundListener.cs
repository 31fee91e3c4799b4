namespace Trelm.UI;

/// <summary>Hears the world from above the ground in the middle of the picture: what is seen is heard, and the higher the camera, the softer.</summary>
sealed class GroundListener : Component
{
    /// <summary>Of the camera's height: sounds that reach 60 far are half as loud from 60 high, and silent from 90.</summary>
    const float HeightShare = 2f / 3f;

    /// <summary>A camera that looks to the horizon hears what is nearer.</summary>
    const float LeastSlope = 0.3f;

    Transform? ear;

    protected override void OnCreated()
    {
        ear = new GameObject("Ear").Transform;
        ear.SetParent(Transform);
        Sound.Listener = ear;
    }

    protected override void OnLateFrame()
    {
        if (!ear.IsAlive() || Camera.Main is not { } camera) return;
        Vector3 eye = camera.Transform.Position, forward = camera.Transform.Forward;
        var height = MathF.Max(eye.Y, 0f);
        var seen = eye + forward * (height / MathF.Max(-forward.Y, LeastSlope));
        ear.Position = new(seen.X, height * HeightShare, seen.Z);
        ear.Rotation = camera.Transform.Rotation;
    }
}
