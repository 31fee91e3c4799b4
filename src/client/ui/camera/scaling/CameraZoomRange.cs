using Trelm.Battle;

namespace Trelm.UI;

/// <summary>The height of the camera that the player moves, and what lies between two values on the way from one height to another.</summary>
static class CameraZoomRange
{
    /// <summary>Less isn't worth an update.</summary>
    public const float LeastChange = 0.01f;

    /// <summary>Null before the game runs and where no camera is led.</summary>
    public static float? Height =>
        EntityAdminUtil.Running?.dataCacheComp.curCtrlCam is { } camera && camera.IsAlive() ? camera.Transform.Position.Y : null;

    public static Vector3 Blend(float height, float lowHeight, float highHeight, Vector3 low, Vector3 high, Curve curve) =>
        height <= lowHeight ? low
        : height >= highHeight ? high
        : Vector3.Lerp(low, high, Math.Clamp(curve.Evaluate((height - lowHeight) / (highHeight - lowHeight)), 0f, 1f));
}
