namespace Trelm.Engine;

/// <summary>How the device turns in space. Desktops have none: it is absent until a simulated one is attached.</summary>
public static class Gyroscope
{
    static Gyroscope() => App.RunEnded += static () => (Simulated, Enabled) = (null, false);

    /// <summary>Answers in place of a device: its attitude, and its turning in radians a second about each axis.</summary>
    public static Func<(Quaternion Attitude, Vector3 Rate)>? Simulated { get; set; }

    public static bool IsPresent => Simulated is not null;

    /// <summary>Must be switched on before it tells anything; stays off where there is none.</summary>
    public static bool Enabled
    {
        get => field && IsPresent;
        set;
    }

    public static Quaternion Attitude => Enabled ? Simulated!().Attitude : Quaternion.Identity;
    public static Vector3 RotationRate => Enabled ? Simulated!().Rate : Vector3.Zero;
}
