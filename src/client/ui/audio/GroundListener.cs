namespace Trelm.UI;

/// <summary>
/// Places the sound listener above the point of the ground in the middle of the picture. The player then hears what is on the screen, and
/// hears it more quietly the higher the camera is.
/// </summary>
sealed class GroundListener : Component
{
    /// <summary>
    /// Height of the listener, as a share of the camera's height. For example, a sound that can be heard from 60 units away
    /// is silent when the camera is 90 units high.
    /// </summary>
    const float HeightShare = 2f / 3f;

    /// <summary>
    /// Smallest downward slope of the view that is used. It keeps the listener near the camera when the camera looks towards the horizon.
    /// </summary>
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
