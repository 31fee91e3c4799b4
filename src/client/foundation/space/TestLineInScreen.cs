namespace Trelm.Foundation;

/// <summary>Tells how far along a line first enters the part of the screen that no panel covers.</summary>
public static class TestLineInScreen
{
    /// <summary>In viewport units, 0 to 1 from the bottom left.</summary>
    static readonly Rect m_ScreenRect = new(0.05f, 0.25f, 0.9f, 0.65f);

    static readonly Vector2 leftDown = new(m_ScreenRect.X, m_ScreenRect.Y), leftUp = new(m_ScreenRect.X, m_ScreenRect.Top),
        rightDown = new(m_ScreenRect.Right, m_ScreenRect.Y), rightUp = new(m_ScreenRect.Right, m_ScreenRect.Top);

    /// <summary>0 to 1 along a line between two points of the world; 1 where it never enters.</summary>
    public static float GetLineScreenColliderPercent(Camera camera, Vector3 startPos, Vector3 endPos) =>
        GetLineScreenColliderPercent(GetViewPort(camera, startPos), GetViewPort(camera, endPos));

    /// <summary>0 to 1 along a line between two viewport points; 1 where it never enters.</summary>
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
            // a line that runs along the edge enters through another one
            if (from != to && LineIntersectLine(startScreenPos, endScreenPos, a, b)) result = MathF.Min(result, MathF.Abs((from - edge) / (to - from)));
        }
    }

    /// <summary>Touching lines and those that lie on each other intersect.</summary>
    static bool LineIntersectLine(Vector2 a, Vector2 b, Vector2 c, Vector2 d) => !QuickReject(a, b, c, d) && Straddle(a, b, c, d) && Straddle(c, d, a, b);

    static bool QuickReject(Vector2 a, Vector2 b, Vector2 c, Vector2 d) =>
        MathUtils.AABBIntersect(Vector2.Min(a, b), Vector2.Max(a, b), Vector2.Min(c, d), Vector2.Max(c, d)) < 0;

    /// <summary>Whether the ends of the first line do not lie on one side of the second.</summary>
    static bool Straddle(Vector2 a, Vector2 b, Vector2 c, Vector2 d) => MathUtils.Cross(a - c, d - c) * MathUtils.Cross(b - c, d - c) <= 0f;

    /// <summary>A point behind the camera is first brought just before it.</summary>
    static Vector2 GetViewPort(Camera camera, Vector3 point)
    {
        Vector3 eye = camera.Transform.Position, forward = camera.Transform.Forward, v = point - eye;
        if (Vector3.Dot(forward, v.Normalised()) <= 0f) point = eye + v - forward * (Vector3.Dot(forward, v) * 1.01f);
        var viewport = camera.WorldToViewport(point);
        return new(viewport.X, viewport.Y);
    }
}
