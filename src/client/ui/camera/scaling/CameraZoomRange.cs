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

    /// <summary>Interpolates between the values for two heights of the camera.</summary>
    /// <param name="curve">Progress of the value, over the progress of the height. Both run from 0 to 1.</param>
    public static Vector3 Blend(float height, float lowHeight, float highHeight, Vector3 low, Vector3 high, Curve curve)
    {
        if (height <= lowHeight) return low;
        if (height >= highHeight) return high;
        var heightProgress = (height - lowHeight) / (highHeight - lowHeight);
        var valueProgress = Math.Clamp(curve.Evaluate(heightProgress), 0f, 1f);
        return Vector3.Lerp(low, high, valueProgress);
    }
}
