using Trelm.Battle;

namespace Trelm.UI;

/// <summary>Tells the height of the camera that the player controls, and interpolates values between two such heights.</summary>
static class CameraZoomRange
{
    /// <summary>Smallest change of the camera's height after which objects are updated.</summary>
    public const float LeastChange = 0.01f;

    /// <summary>Height of the camera that the player controls, or null while there is no such camera.</summary>
    public static float? Height =>
        EntityAdminUtil.Running?.dataCacheComp.curCtrlCam is { } camera && camera.IsAlive() ? camera.Transform.Position.Y : null;

    public static Vector3 Blend(float height, float lowHeight, float highHeight, Vector3 low, Vector3 high, Curve curve) =>
        height <= lowHeight ? low
        : height >= highHeight ? high
        : Vector3.Lerp(low, high, Math.Clamp(curve.Evaluate((height - lowHeight) / (highHeight - lowHeight)), 0f, 1f));
}
