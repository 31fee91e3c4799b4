using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// Moves the main camera in scenes where no script does so. A finger or the mouse drags the view, and two fingers zoom
/// along the curves of <see cref="CameraZoom"/>.
/// </summary>
/// <remarks>
/// This component belongs on the object that carries the camera. A main camera that is not below this object starts at the
/// object's position, and is then moved itself.
/// </remarks>
public sealed class CameraController : Component
{
    /// <summary>Number of pixels by which a pinch must grow or shrink before the camera zooms again.</summary>
    const float PinchStep = 30f;

    public float panSpeed = 1f;

    /// <summary>Change of the camera's height for each pixel of a pinch.</summary>
    [Serialised] float _zoomSpeed = 0.01f;

    Vector2 panOrigin, zoomMin, zoomMax;
    bool isPanning;
    int fingers;

    protected override void OnStarted()
    {
        if (Camera.Main is not { } camera || CarrierOf(camera) == Transform) return;
        camera.Transform.Position = Transform.Position;
        AdjustCamByZoom(Transform.Position.Y);
    }

    protected override void OnFrame()
    {
        if (Camera.Main is not { } camera) return;
        Drag(camera);
        Pinch();
    }

    /// <param name="inLeftBottomMove">
    /// Number of pixels by which the rectangle around the fingers has grown at its left and lower edges.
    /// </param>
    public void ZoomIn(float inLeftBottomMove, float inRightTopMove) => Zoom(-(inLeftBottomMove + inRightTopMove) * _zoomSpeed);

    /// <param name="inLeftBottomMove">
    /// Number of pixels by which the rectangle around the fingers has shrunk at its left and lower edges.
    /// </param>
    public void ZoomOut(float inLeftBottomMove, float inRightTopMove) => Zoom((inLeftBottomMove + inRightTopMove) * _zoomSpeed);

    /// <summary>
    /// Sets the camera's rotation and the fog for a height, and adds to the field of view, all by the curves of <see cref="CameraZoom"/>.
    /// </summary>
    public void AdjustCamByZoom(float inZoomVal)
    {
        if (Camera.Main is not { } camera) return;
        var zoom = CameraZoom.Instance;
        camera.Transform.LocalRotation = Rotation.Euler(At(zoom.rotX, inZoomVal), At(zoom.rotY, inZoomVal), At(zoom.rotZ, inZoomVal));
        camera.FieldOfView += At(zoom.fov, inZoomVal);
        if (Lighting.Fog == FogMode.Linear) (Lighting.FogStart, Lighting.FogEnd) = (At(zoom.fovStart, inZoomVal), At(zoom.fovEnd, inZoomVal));
    }

    /// <summary>
    /// Moves the camera while one finger drags. The speed depends on the distance of the finger from where it first touched the screen.
    /// </summary>
    void Drag(Camera camera)
    {
        if (Input.TouchCount != 1)
        {
            isPanning = false;
            return;
        }
        var finger = Input.GetTouch(0).Position;
        if (!isPanning) (isPanning, panOrigin) = (true, finger);
        var way = camera.ScreenToViewport(new(finger - panOrigin, 0f));
        CarrierOf(camera).Position += new Vector3(way.Y, 0f, -way.X) * panSpeed;
    }

    void Pinch()
    {
        var count = Input.TouchCount;
        Vector2 min = new(float.PositiveInfinity), max = new(float.NegativeInfinity);
        for (var i = 0; i < count; i++) (min, max) = (Vector2.Min(min, Input.GetTouch(i).Position), Vector2.Max(max, Input.GetTouch(i).Position));
        // A finger that comes or goes changes the rectangle around the fingers without any movement, so measure from the new rectangle.
        if (count != fingers) (fingers, zoomMin, zoomMax) = (count, min, max);
        if (count < 2) return;
        Vector2 low = zoomMin - min, high = max - zoomMax;
        if (MathF.Abs(low.X + low.Y + high.X + high.Y) <= PinchStep) return;
        var hasGrown = low.X >= 0f && low.Y >= 0f && high.X >= 0f && high.Y >= 0f;
        if (!hasGrown && (low.X > 0f || low.Y > 0f || high.X > 0f || high.Y > 0f)) return;
        (zoomMin, zoomMax) = (min, max);
        if (hasGrown) ZoomIn(low.X + low.Y, high.X + high.Y);
        else ZoomOut(-low.X - low.Y, -high.X - high.Y);
    }

    void Zoom(float rise)
    {
        if (Camera.Main is not { } camera) return;
        var (zoom, place) = (CameraZoom.Instance, camera.Transform.Position);
        var height = place.Y + rise;
        camera.Transform.Position = height < zoom.cameraMinHeight ? place with { Y = zoom.cameraMinHeight }
            : height > zoom.cameraMaxHeight ? place with { Y = zoom.cameraMaxHeight }
            : place + new Vector3(At(zoom.posVer, height), 1f, At(zoom.posHor, height)) * rise;
        AdjustCamByZoom(camera.Transform.Position.Y);
    }

    Transform CarrierOf(Camera camera)
    {
        for (var above = camera.Transform; above != null; above = above.Parent)
            if (above == Transform) return above;
        return camera.Transform;
    }

    static float At(Curve? curve, float height) => curve?.Evaluate(height) ?? 0f;
}
