using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>
/// This part of the class reads touches, and finds what lies at a point of the screen. Screen positions are in pixels from the bottom left.
/// </summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>Greatest distance from the camera at which objects of the user interface are found.</summary>
    const float FarUi = 10000f;

    /// <summary>Greatest distance from the camera at which hints, which guide the player, are found.</summary>
    const float NearUi = 1000f;

    /// <summary>Returns the position of the first touch, or zero when there is none.</summary>
    public static Vector3 GetTouchPos() => Input.TouchCount > 0 ? new(Input.GetTouch(0).Position, 0f) : default;

    public static bool IsInputCountGreaterOne() => Input.TouchCount > 1;
    public static float GetMouseScrollWheelVal() => Input.ScrollWheel;

    /// <summary>Returns the position of the mouse, or zero when it is outside the window.</summary>
    public static Vector3 GetMousePos() => Input.Pointer is { } position ? new(position, 0f) : default;

    /// <summary>Returns the state of the first touch. Call this only while there is one.</summary>
    public static void GetTouchInfo(out bool outIsPressDown, out bool outIsPressUp, out bool outIsPressing, out Vector3 outTouchPos)
    {
        var touch = Input.GetTouch(0);
        outIsPressDown = touch.Phase == TouchPhase.Began;
        outIsPressUp = touch.Phase is TouchPhase.Ended or TouchPhase.Canceled;
        outIsPressing = touch.Phase is TouchPhase.Moved or TouchPhase.Stationary;
        outTouchPos = new(touch.Position, 0f);
    }

    /// <summary>Returns the distance between the first two touches. Call this only while there are two.</summary>
    public static float GetTouchDistOnZoom() => Vector2.Distance(Input.GetTouch(0).Position, Input.GetTouch(1).Position);

    /// <summary>Returns the object of the user interface under the first touch, or null.</summary>
    public static GameObject? GetUICurrentTouch() => Input.TouchCount > 0 ? WidgetEvents.Raycast(Input.GetTouch(0).Position) : null;

    public static bool IsInUIArea(Vector3 inPos) => IsIn2DUIArea(inPos) || IsIn3DUIArea(inPos);
    public static bool IsIn2DUIArea(Vector3 inPos) => Hits(MainCamMgr.Instance?.uiCam2D, inPos, LayerDataMgr.layerUI, FarUi, out _);

    public static bool IsIn3DUIArea(Vector3 inPos) =>
        MainCamMgr.Instance?.mainCam is { Enabled: true } camera && Hits(camera, inPos, LayerDataMgr.layer3DUI, FarUi, out _);

    public static bool IsInWorldMap3DUIArea(Vector3 inPos) =>
        MainCamMgr.Instance?.CamWorldMap is { Enabled: true } camera && Hits(camera, inPos, LayerDataMgr.layer3DUI, FarUi, out _);

    /// <summary>Returns true when a minimap icon lies at this position. Also works while the main camera is disabled.</summary>
    public static bool IsInMinimapIconUI(Vector3 inPos) =>
        Hits(MainCamMgr.Instance?.mainCam, inPos, LayerDataMgr.layerMinimapIcon, FarUi, out _);

    public static bool IsInUIGuideHintArea(Vector3 inPos) =>
        Hits(MainCamMgr.Instance?.uiCam2D, inPos, LayerDataMgr.layerUIGuideHint, NearUi, out _);

    /// <summary>Returns true when the object of the user interface at this position has an event listener.</summary>
    public static bool IsHintUIHasEventListener(Vector3 inPos) =>
        Hits(MainCamMgr.Instance?.uiCam2D, inPos, LayerDataMgr.layerUI, NearUi, out var hit)
        && hit.Object.Get<UIEventListener>() is not null;

    /// <summary>Returns the point of the ground plane (y = 0) that is visible at a position on the screen.</summary>
    /// <param name="screenPosZ">Any distance above 0 in front of the camera. It does not change the result.</param>
    public static void CalcWorldPosXyzByScreenPosXyz(
        Camera cam, float screenPosX, float screenPosY, float screenPosZ, out float worldPosX, out float worldPosY, out float worldPosZ)
    {
        var eye = cam.Transform.Position;
        var direction = (cam.ScreenToWorld(new(screenPosX, screenPosY, screenPosZ)) - eye).Normalised();
        // Follow the line of sight from the camera down to the height 0. A horizontal line never meets the ground, and the division would
        // fail. So return a point on this line instead, at a distance that is equal to the camera's height.
        var meetsGround = MathF.Abs(direction.Y) > 0.0001f;
        var distance = meetsGround ? eye.Y / -direction.Y : eye.Y;
        worldPosX = eye.X + direction.X * distance;
        worldPosY = eye.Y + direction.Y * distance;
        worldPosZ = eye.Z + direction.Z * distance;
    }

    /// <summary>Returns true when the camera sees an object of the given layers at a position on the screen.</summary>
    /// <param name="distance">Greatest distance of the object from the camera.</param>
    static bool Hits(Camera? camera, Vector3 screenPoint, int mask, float distance, out RayHit hit)
    {
        hit = default;
        return camera.IsAlive() && Physics.Raycast(camera.ScreenToRay(new(screenPoint.X, screenPoint.Y)), out hit, distance, mask);
    }
}
