namespace Trelm.UI;

/// <summary>What cameras over level ground are asked and told.</summary>
public static class CameraExtension
{
    /// <summary>Developers tune them while the game runs.</summary>
    internal static float dragSpeed = 1f, dampingSpeed = 140f, zoomFactor = 2f, MaxDumpingSpeed = 1f;

    public static float DragSpeed() => dragSpeed;
    public static float DampingSpeed() => dampingSpeed;
    public static float ZoomFactor() => zoomFactor;
    public static float MaxDampingSpeed() => MaxDumpingSpeed;

    /// <summary>Scripts steer cameras by their places.</summary>
    [Exposed] public static Vector3 GetPosition(this Camera camera) => camera.Transform.Position;

    /// <inheritdoc cref="GetPosition"/>
    [Exposed] public static void SetPosition(this Camera camera, Vector3 position) => camera.Transform.Position = position;

    /// <summary>Whether a point is in the picture, which the offsets widen or narrow by shares of its size.</summary>
    public static bool IsInView(this Camera camera, Vector3 pos, float minXOffset, float maxXOffset, float minYOffset, float maxYOffset)
    {
        var at = camera.WorldToViewport(pos);
        return at.X > minXOffset && at.X < 1f + maxXOffset && at.Y > minYOffset && at.Y < 1f + maxYOffset;
    }

    /// <summary>The point of the ground that lies under a point of the screen.</summary>
    public static Vector3 CalcWorldPosByScreenPos(this Camera camera, Vector2 screenPos)
    {
        var from = camera.Transform.Position;
        var direction = (camera.ScreenToWorld(new(screenPos, camera.Near)) - from).Normalised();
        var down = -direction.Y;
        // a level look never meets the ground
        return from + direction * (MathF.Abs(down) > 0.0001f ? from.Y / down : from.Y);
    }

    /// <summary>Drags the ground under the camera, the faster the higher it is.</summary>
    public static void Move(this Camera camera, Vector2 dir)
    {
        if (MathF.Abs(dir.X) < 0.1f) dir.X = 0f;
        if (MathF.Abs(dir.Y) < 0.1f) dir.Y = 0f;
        camera.Transform.Position += new Vector3(-dir.Y, 0f, dir.X) * (dragSpeed * 0.01f * camera.Transform.Position.Y * Clock.Delta);
    }
}
