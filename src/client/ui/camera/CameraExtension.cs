namespace Trelm.UI;

/// <summary>Extension methods for a camera that looks down on level ground at height 0.</summary>
public static class CameraExtension
{
    // Developers can change these settings while the game runs.

    /// <summary>Factor for the speed of <see cref="Move"/>.</summary>
    internal static float dragSpeed = 1f;

    /// <summary>Has no effect: no camera is damped.</summary>
    internal static float dampingSpeed = 140f;

    /// <summary>Has no effect: <see cref="CameraController"/> has its own setting for zooming.</summary>
    internal static float zoomFactor = 2f;

    /// <summary>Has no effect: no camera is damped.</summary>
    internal static float MaxDumpingSpeed = 1f;

    public static float DragSpeed() => dragSpeed;
    public static float DampingSpeed() => dampingSpeed;
    public static float ZoomFactor() => zoomFactor;
    public static float MaxDampingSpeed() => MaxDumpingSpeed;

    /// <summary>Returns the position of the camera in the world.</summary>
    [Exposed] public static Vector3 GetPosition(this Camera camera) => camera.Transform.Position;

    /// <summary>Moves the camera to a position in the world.</summary>
    [Exposed] public static void SetPosition(this Camera camera, Vector3 position) => camera.Transform.Position = position;

    /// <summary>
    /// Returns true when a point of the world is in the picture. The offsets move the edges of the picture, in shares of its width and
    /// height: with a minXOffset of -0.1, the picture also includes a tenth of its width beyond the left edge.
    /// </summary>
    public static bool IsInView(this Camera camera, Vector3 pos, float minXOffset, float maxXOffset, float minYOffset, float maxYOffset)
    {
        var point = camera.WorldToViewport(pos);
        var isInWidth = point.X > minXOffset && point.X < 1f + maxXOffset;
        var isInHeight = point.Y > minYOffset && point.Y < 1f + maxYOffset;
        return isInWidth && isInHeight;
    }

    /// <summary>
    /// Returns the point of the ground that is visible at a point of the screen. Above the horizon, where no ground is visible, the result
    /// lies behind the camera.
    /// </summary>
    public static Vector3 CalcWorldPosByScreenPos(this Camera camera, Vector2 screenPos)
    {
        var cameraPosition = camera.Transform.Position;
        var direction = (camera.ScreenToWorld(new(screenPos, camera.Near)) - cameraPosition).Normalised();
        var downwardSlope = -direction.Y;
        // A level ray never meets the ground. The division would fail, so return a point in the ray's direction instead.
        var distance = MathF.Abs(downwardSlope) > 0.0001f ? cameraPosition.Y / downwardSlope : cameraPosition.Y;
        return cameraPosition + direction * distance;
    }

    /// <summary>Moves the camera over the ground. The higher the camera, the faster it moves.</summary>
    public static void Move(this Camera camera, Vector2 dir)
    {
        // Ignore very small movements.
        if (MathF.Abs(dir.X) < 0.1f) dir.X = 0f;
        if (MathF.Abs(dir.Y) < 0.1f) dir.Y = 0f;
        // With a speed of 1, the camera moves a hundredth of its height per second for each unit of the direction.
        var distance = dragSpeed * 0.01f * camera.Transform.Position.Y * Clock.Delta;
        // The camera looks along the negative x axis, so up on the screen is -x in the world, and right is z.
        camera.Transform.Position += new Vector3(-dir.Y, 0f, dir.X) * distance;
    }
}
