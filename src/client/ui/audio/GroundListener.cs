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
    const float SmallestSlope = 0.3f;

    /// <summary>The object from whose position and direction sounds are heard.</summary>
    Transform? listener;

    protected override void OnCreated()
    {
        listener = new GameObject("Ear").Transform;
        listener.SetParent(Transform);
        Sound.Listener = listener;
    }

    /// <summary>Moves the listener above the point of the ground at which the camera looks.</summary>
    protected override void OnLateFrame()
    {
        if (!listener.IsAlive() || Camera.Main is not { } camera) return;
        var cameraPosition = camera.Transform.Position;
        var forward = camera.Transform.Forward;
        var height = MathF.Max(cameraPosition.Y, 0f);
        // Follow the camera's direction down to the ground, but not too far when the camera looks towards the horizon.
        var distance = height / MathF.Max(-forward.Y, SmallestSlope);
        var visiblePoint = cameraPosition + forward * distance;
        listener.Position = new(visiblePoint.X, height * HeightShare, visiblePoint.Z);
        listener.Rotation = camera.Transform.Rotation;
    }
}
