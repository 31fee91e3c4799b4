namespace Trelm.Foundation;

/// <summary>Calculates where a line enters the free part of the screen, which no panel covers.</summary>
public static class TestLineInScreen
{
    /// <summary>The free part of the screen, in fractions of the screen's size from the bottom left corner.</summary>
    static readonly Rect m_ScreenRect = new(0.05f, 0.25f, 0.9f, 0.65f);

    static readonly Vector2 leftDown = new(m_ScreenRect.X, m_ScreenRect.Y), leftUp = new(m_ScreenRect.X, m_ScreenRect.Top),
        rightDown = new(m_ScreenRect.Right, m_ScreenRect.Y), rightUp = new(m_ScreenRect.Right, m_ScreenRect.Top);

    /// <summary>
    /// Returns how far along a line between two points of the world the free part of the screen begins, from 0 to 1. Returns 1 if the line
    /// never enters it.
    /// </summary>
    public static float GetLineScreenColliderPercent(Camera camera, Vector3 startPos, Vector3 endPos) =>
        GetLineScreenColliderPercent(GetViewPort(camera, startPos), GetViewPort(camera, endPos));

    /// <summary>
    /// Returns how far along a line between two viewport points the free part of the screen begins, from 0 to 1. Returns 1 if the line
    /// never enters it.
    /// </summary>
    public static float GetLineScreenColliderPercent(Vector2 startScreenPos, Vector2 endScreenPos)
    {
        if (m_ScreenRect.Contains(startScreenPos)) return 0f;
        var result = 1f;
        Cross(leftDown, leftUp, startScreenPos.X, endScreenPos.X, leftDown.X);
        Cross(leftUp, rightUp, startScreenPos.Y, endScreenPos.Y, leftUp.Y);
        Cross(rightUp, rightDown, startScreenPos.X, endScreenPos.X, rightUp.X);
        Cross(rightDown, leftDown, startScreenPos.Y, endScreenPos.Y, leftDown.Y);
        return result;

        void Cross(Vector2 a, Vector2 b, float from, float to, float edge)
        {
            // Ignore a line that runs along this edge, because it enters the area through another one.
            if (from != to && LineIntersectLine(startScreenPos, endScreenPos, a, b)) result = MathF.Min(result, MathF.Abs((from - edge) / (to - from)));
        }
    }

    /// <summary>Returns whether two segments cross, touch, or lie on each other.</summary>
    static bool LineIntersectLine(Vector2 a, Vector2 b, Vector2 c, Vector2 d) => !QuickReject(a, b, c, d) && Straddle(a, b, c, d) && Straddle(c, d, a, b);

    static bool QuickReject(Vector2 a, Vector2 b, Vector2 c, Vector2 d) =>
        MathUtils.AABBIntersect(Vector2.Min(a, b), Vector2.Max(a, b), Vector2.Min(c, d), Vector2.Max(c, d)) < 0;

    /// <summary>Returns whether the points a and b are on different sides of the line through c and d, or on the line itself.</summary>
    static bool Straddle(Vector2 a, Vector2 b, Vector2 c, Vector2 d) => MathUtils.Cross(a - c, d - c) * MathUtils.Cross(b - c, d - c) <= 0f;

    /// <summary>Converts a point to viewport coordinates. A point behind the camera is first moved to just in front of it.</summary>
    static Vector2 GetViewPort(Camera camera, Vector3 point)
    {
        Vector3 eye = camera.Transform.Position, forward = camera.Transform.Forward, v = point - eye;
        if (Vector3.Dot(forward, v.Normalised()) <= 0f) point = eye + v - forward * (Vector3.Dot(forward, v) * 1.01f);
        var viewport = camera.WorldToViewport(point);
        return new(viewport.X, viewport.Y);
    }
}
