namespace Trelm.UI;

/// <summary>Turns its object in the same way as the player turns the device.</summary>
public sealed class CameraControllerByGyro : Component
{
    /// <summary>Share of the remaining turn that the object makes in each frame.</summary>
    const float slerpFactor = 0.5f;

    /// <summary>Turns the attitude of the device, which is zero when it lies on a table, into a rotation in the world.</summary>
    static readonly Quaternion lyingRotation = Rotation.Euler(90f, 0f, 0f);

    protected override void OnStarted() => Gyroscope.Enabled = true;

    /// <summary>Turns the object half of the remaining way towards the attitude of the device.</summary>
    protected override void OnFrame()
    {
        if (!Gyroscope.Enabled) return;
        var attitude = Gyroscope.Attitude;
        // The device's axes are right-handed, but the world's are left-handed. Negating x and y converts the rotation.
        var target = lyingRotation * new Quaternion(-attitude.X, -attitude.Y, attitude.Z, attitude.W);
        Transform.Rotation = Rotation.Slerp(Transform.Rotation, target, slerpFactor);
    }
}
