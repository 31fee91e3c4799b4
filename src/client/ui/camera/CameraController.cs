using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// Moves the main camera in scenes where no script does so. A finger or the mouse drags the view, and two fingers zoom
/// along the curves of <see cref="CameraZoom"/>.
/// </summary>
/// <remarks>
/// This component belongs on the main camera's object or on one of its ancestors, which is then moved together with the camera. Any other
/// main camera starts at the position of this object, and is moved itself.
/// </remarks>
public sealed class CameraController : Component
{
    /// <summary>Number of pixels by which a pinch must grow or shrink before the camera zooms again.</summary>
    const float PinchStep = 30f;

    /// <summary>Distance in world units that the camera moves in each frame when the finger is one screen width from its start.</summary>
    public float panSpeed = 1f;

    /// <summary>Change of the camera's height for each pixel of a pinch.</summary>
    [Serialised] float _zoomSpeed = 0.01f;

    /// <summary>Point of the screen where the dragging finger first touched.</summary>
    Vector2 panOrigin;

    /// <summary>Corners of the rectangle around all fingers at the last step of a pinch.</summary>
    Vector2 pinchMin, pinchMax;

    bool isPanning;
    int fingerCount;

    /// <summary>Moves a main camera that is not attached to this object to the position of this object.</summary>
    protected override void OnStarted()
    {
        if (Camera.Main is not { } camera || FindCarrier(camera) == Transform) return;
        camera.Transform.Position = Transform.Position;
        AdjustCamByZoom(Transform.Position.Y);
    }

    protected override void OnFrame()
    {
        if (Camera.Main is not { } camera) return;
        Drag(camera);
        Pinch();
    }

    /// <summary>Lowers the camera because the fingers have spread.</summary>
    /// <param name="inLeftBottomMove">
    /// Number of pixels by which the rectangle around the fingers has grown at its left and lower edges.
    /// </param>
    /// <param name="inRightTopMove">Number of pixels by which it has grown at its right and upper edges.</param>
    public void ZoomIn(float inLeftBottomMove, float inRightTopMove) => Zoom(-(inLeftBottomMove + inRightTopMove) * _zoomSpeed);

    /// <summary>Raises the camera because the fingers have closed.</summary>
    /// <param name="inLeftBottomMove">
    /// Number of pixels by which the rectangle around the fingers has shrunk at its left and lower edges.
    /// </param>
    /// <param name="inRightTopMove">Number of pixels by which it has shrunk at its right and upper edges.</param>
    public void ZoomOut(float inLeftBottomMove, float inRightTopMove) => Zoom((inLeftBottomMove + inRightTopMove) * _zoomSpeed);

    /// <summary>
    /// Sets the camera's rotation and the fog for a height, and changes the field of view, all by the curves of <see cref="CameraZoom"/>.
    /// </summary>
    public void AdjustCamByZoom(float inZoomVal)
    {
        if (Camera.Main is not { } camera) return;
        var zoom = CameraZoom.Instance;
        camera.Transform.LocalRotation =
            Rotation.Euler(Evaluate(zoom.rotX, inZoomVal), Evaluate(zoom.rotY, inZoomVal), Evaluate(zoom.rotZ, inZoomVal));
        // This curve does not hold the field of view itself, but how much each call adds to it. Normally, this is 0 at all heights.
        camera.FieldOfView += Evaluate(zoom.fov, inZoomVal);
        if (Lighting.Fog != FogMode.Linear) return;
        // Despite their names, fovStart and fovEnd are the curves of the fog, and not of the field of view.
        Lighting.FogStart = Evaluate(zoom.fovStart, inZoomVal);
        Lighting.FogEnd = Evaluate(zoom.fovEnd, inZoomVal);
    }

    /// <summary>
    /// Moves the camera while one finger drags. As with a joystick, the camera keeps moving while the finger is away from the point that it
    /// first touched. The speed depends on the distance from this point.
    /// </summary>
    void Drag(Camera camera)
    {
        if (Input.TouchCount != 1)
        {
            isPanning = false;
            return;
        }
        var finger = Input.GetTouch(0).Position;
        if (!isPanning)
        {
            isPanning = true;
            panOrigin = finger;
        }
        // Distance from the point that the finger first touched, in shares of the picture's width and height.
        var distance = camera.ScreenToViewport(new(finger - panOrigin, 0f));
        // The camera looks along the negative x axis, so up on the screen is -x in the world, and right is z. Move the camera in the
        // opposite direction of the finger, so that the ground on the screen moves in the direction of the finger.
        FindCarrier(camera).Position += new Vector3(distance.Y, 0f, -distance.X) * panSpeed;
    }

    /// <summary>
    /// Zooms while two or more fingers move. The change is measured at the edges of the rectangle around all fingers.
    /// </summary>
    void Pinch()
    {
        var count = Input.TouchCount;
        Vector2 min = new(float.PositiveInfinity), max = new(float.NegativeInfinity);
        for (var i = 0; i < count; i++)
        {
            var finger = Input.GetTouch(i).Position;
            min = Vector2.Min(min, finger);
            max = Vector2.Max(max, finger);
        }
        // A finger that comes or goes changes the rectangle around the fingers without any movement, so measure from the new rectangle.
        if (count != fingerCount)
        {
            fingerCount = count;
            pinchMin = min;
            pinchMax = max;
        }
        if (count < 2) return;
        var growthAtMin = pinchMin - min;
        var growthAtMax = max - pinchMax;
        var totalGrowth = growthAtMin.X + growthAtMin.Y + growthAtMax.X + growthAtMax.Y;
        if (MathF.Abs(totalGrowth) <= PinchStep) return;
        // When some edges move out while others move in, the whole hand moves. This is no pinch, so the camera does not zoom.
        var hasGrown = growthAtMin.X >= 0f && growthAtMin.Y >= 0f && growthAtMax.X >= 0f && growthAtMax.Y >= 0f;
        var hasGrowingEdge = growthAtMin.X > 0f || growthAtMin.Y > 0f || growthAtMax.X > 0f || growthAtMax.Y > 0f;
        if (!hasGrown && hasGrowingEdge) return;
        pinchMin = min;
        pinchMax = max;
        if (hasGrown) ZoomIn(growthAtMin.X + growthAtMin.Y, growthAtMax.X + growthAtMax.Y);
        else ZoomOut(-growthAtMin.X - growthAtMin.Y, -growthAtMax.X - growthAtMax.Y);
    }

    /// <summary>Raises the camera by a distance, and also moves and turns it by the curves of <see cref="CameraZoom"/>.</summary>
    void Zoom(float rise)
    {
        if (Camera.Main is not { } camera) return;
        var zoom = CameraZoom.Instance;
        var position = camera.Transform.Position;
        var height = position.Y + rise;
        // At the lowest and the highest height, the camera does not move along x and z.
        if (height < zoom.cameraMinHeight) position.Y = zoom.cameraMinHeight;
        else if (height > zoom.cameraMaxHeight) position.Y = zoom.cameraMaxHeight;
        // The curves tell how far the camera moves along x and z for each unit that it rises.
        else position += new Vector3(Evaluate(zoom.posVer, height), 1f, Evaluate(zoom.posHor, height)) * rise;
        camera.Transform.Position = position;
        AdjustCamByZoom(camera.Transform.Position.Y);
    }

    /// <summary>
    /// Returns the object to move: the object of this component if the camera is attached to it or to a descendant of it, otherwise the
    /// camera's own object.
    /// </summary>
    Transform FindCarrier(Camera camera)
    {
        for (var ancestor = camera.Transform; ancestor != null; ancestor = ancestor.Parent)
            if (ancestor == Transform) return ancestor;
        return camera.Transform;
    }

    static float Evaluate(Curve? curve, float height) => curve?.Evaluate(height) ?? 0f;
}
