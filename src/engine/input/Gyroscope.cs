namespace Trelm.Engine;

/// <summary>
/// The sensor of a phone that tells how the device is held and how it turns. Desktops have none, so it is absent unless a simulated one is
/// set.
/// </summary>
public static class Gyroscope
{
    static Gyroscope() => App.RunEnded += static () =>
    {
        Simulated = null;
        Enabled = false;
    };

    /// <summary>
    /// Replaces a real gyroscope. Returns the attitude of the device, and its rotation speed in radians per second about each axis.
    /// </summary>
    public static Func<(Quaternion Attitude, Vector3 Rate)>? Simulated { get; set; }

    public static bool IsPresent => Simulated is not null;

    /// <summary>Switches the gyroscope on. Until then it reports no rotation. Stays false when there is no gyroscope.</summary>
    public static bool Enabled
    {
        get => field && IsPresent;
        set;
    }

    /// <summary>How the device is held.</summary>
    public static Quaternion Attitude => Enabled ? Simulated!().Attitude : Quaternion.Identity;
    /// <summary>Rotation speed in radians per second about each axis.</summary>
    public static Vector3 RotationRate => Enabled ? Simulated!().Rate : Vector3.Zero;
}
