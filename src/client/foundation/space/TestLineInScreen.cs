namespace Trelm.Foundation;

/// <summary>Calculates where a line enters the free part of the screen, which no panel covers.</summary>
public static class TestLineInScreen
{
    /// <summary>The part of the screen that no panels cover, in fractions of the screen's size from the bottom left corner.</summary>
    static readonly Rect m_ScreenRect = new(0.05f, 0.25f, 0.9f, 0.65f);

    static readonly Vector2 leftDown = new(m_ScreenRect.X, m_ScreenRect.Y);
    static readonly Vector2 leftUp = new(m_ScreenRect.X, m_ScreenRect.Top);
    static readonly Vector2 rightDown = new(m_ScreenRect.Right, m_ScreenRect.Y);
    static readonly Vector2 rightUp = new(m_ScreenRect.Right, m_ScreenRect.Top);

    /// <summary>
    /// Returns where a line between two points of the world enters the free part of the screen, which no panel covers. The result goes from
    /// 0 (the start of the line) to 1 (its end). It is also 1 if the line never enters this part.
    /// </summary>
    public static float GetLineScreenColliderPercent(Camera camera, Vector3 startPos, Vector3 endPos) =>
        GetLineScreenColliderPercent(GetViewPort(camera, startPos), GetViewPort(camera, endPos));

    /// <summary>
    /// Returns where a line between two viewport points enters the free part of the screen, which no panel covers. The result goes from 0
    /// (the start of the line) to 1 (its end). It is also 1 if the line never enters this part.
    /// </summary>
    public static float GetLineScreenColliderPercent(Vector2 startScreenPos, Vector2 endScreenPos)
    {
        if (m_ScreenRect.Contains(startScreenPos)) return 0f;
        var result = 1f;
        ApplyCrossing(leftDown, leftUp, startScreenPos.X, endScreenPos.X, leftDown.X);
        ApplyCrossing(leftUp, rightUp, startScreenPos.Y, endScreenPos.Y, leftUp.Y);
        ApplyCrossing(rightUp, rightDown, startScreenPos.X, endScreenPos.X, rightUp.X);
        ApplyCrossing(rightDown, leftDown, startScreenPos.Y, endScreenPos.Y, rightDown.Y);
        return result;

        // Checks one side of the free part of the screen. If the line crosses it, the result becomes the share of the line before this
        // crossing, unless another crossing comes first. The last three parameters are coordinates on the axis perpendicular to the side.
        void ApplyCrossing(Vector2 sideStart, Vector2 sideEnd, float lineStart, float lineEnd, float side)
        {
            // A line that runs along this side enters the area through another one.
            if (lineStart == lineEnd) return;
            if (!LineIntersectLine(startScreenPos, endScreenPos, sideStart, sideEnd)) return;
            result = MathF.Min(result, MathF.Abs((lineStart - side) / (lineEnd - lineStart)));
        }
    }

    /// <summary>Returns true when the segments from a to b and from c to d cross, touch, or lie on each other.</summary>
    static bool LineIntersectLine(Vector2 a, Vector2 b, Vector2 c, Vector2 d) =>
        !QuickReject(a, b, c, d) && Straddle(a, b, c, d) && Straddle(c, d, a, b);

    /// <summary>Returns true when the bounding boxes of two segments are apart, so that the segments cannot intersect.</summary>
    static bool QuickReject(Vector2 a, Vector2 b, Vector2 c, Vector2 d) =>
        MathUtils.AABBIntersect(Vector2.Min(a, b), Vector2.Max(a, b), Vector2.Min(c, d), Vector2.Max(c, d)) < 0;

    /// <summary>Returns true when the points a and b are on different sides of the line through c and d, or on the line itself.</summary>
    static bool Straddle(Vector2 a, Vector2 b, Vector2 c, Vector2 d)
    {
        var sideOfA = MathUtils.Cross(a - c, d - c);
        var sideOfB = MathUtils.Cross(b - c, d - c);
        return sideOfA * sideOfB <= 0f;
    }

    /// <summary>Converts a point to viewport coordinates. A point behind the camera is first moved to just in front of it.</summary>
    static Vector2 GetViewPort(Camera camera, Vector3 point)
    {
        var cameraPosition = camera.Transform.Position;
        var forward = camera.Transform.Forward;
        var toPoint = point - cameraPosition;
        var isBehindCamera = Vector3.Dot(forward, toPoint.Normalised()) <= 0f;
        // The projection would put a point behind the camera on the wrong side of the screen. So move the point forward, by slightly more
        // than its distance behind the camera.
        if (isBehindCamera) point = cameraPosition + toPoint - forward * (Vector3.Dot(forward, toPoint) * 1.01f);
        var viewport = camera.WorldToViewport(point);
        return new(viewport.X, viewport.Y);
    }
}
