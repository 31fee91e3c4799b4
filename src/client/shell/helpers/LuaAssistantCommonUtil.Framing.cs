using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>
/// This part of the class computes camera positions that show a part of the map, and the point where a route enters the screen.
/// </summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>Greatest height of the camera. For an area that needs a higher camera, no position is returned.</summary>
    const float HighestCamera = 3200f;

    /// <summary>
    /// Returns how much of a route, from 0 to 1, lies before the point where it enters the screen: 0 when it starts on the screen, 1 when
    /// it never enters it.
    /// </summary>
    public static float GetLineInScreenPercent(Camera camera, Vector3 startPos, Vector3 endPos) =>
        TestLineInScreen.GetLineScreenColliderPercent(camera, startPos, endPos);

    /// <summary>Returns a camera position for looking at an area of the ground, or zero when the camera would be too high.</summary>
    /// <param name="table">Bounds of the area: minimum x, maximum x, minimum z, maximum z.</param>
    public static Vector3 CalcCameraFocusBound(Camera camera, float[] table)
    {
        var (size, center) = ReadBounds(table);
        // Frame() makes the longer side of this size visible. The camera looks along the x axis, so z runs across the picture. If the
        // picture is higher than wide, an area that is longer in z needs more than its length: the length divided by the aspect ratio.
        var isLongerInZ = size.Y > size.X;
        size = isLongerInZ ? new(size.Y / camera.Aspect, size.Y) : new(size.X, 0f);
        // Show twice the size, so that the surroundings are visible as well. The margin also moves the camera back from the centre, because
        // a tilted camera looks ahead and not straight down.
        return Frame(camera, size * 2f, center, tilt: 35f, margin: 1.3f, lowest: 250f);
    }

    /// <summary>Like <see cref="CalcCameraFocusBound"/>, but for a camera that draws to a texture.</summary>
    /// <inheritdoc cref="CalcCameraFocusBound"/>
    public static Vector3 CalcCameraFocusBoundInRT(Camera camera, float[] table)
    {
        var (size, center) = ReadBounds(table);
        // Frame() makes the longer side of this size visible. For an area that is longer in x, the length in z counts twice. For any other
        // area, only the length in z counts.
        var isLongerInX = size.X > size.Y;
        size = isLongerInX ? new(size.X, size.Y * 2f) : new(size.Y, 0f);
        // Leave a little space around the area.
        return Frame(camera, size * 1.2f, center, tilt: 40f, margin: 1f, lowest: 200f);
    }

    /// <summary>Returns the size and the centre of bounds that scripts pass as minimum x, maximum x, minimum z, maximum z.</summary>
    static (Vector2 Size, Vector2 Center) ReadBounds(float[] table)
    {
        Vector2 min = new(table[0], table[2]);
        Vector2 max = new(table[1], table[3]);
        return (max - min, (min + max) * 0.5f);
    }

    /// <summary>
    /// Returns the position of a tilted camera that looks at an area of the ground. The area decides how much of the ground has to be
    /// visible, and so how high the camera is. Returns zero when the camera would be too high.
    /// </summary>
    /// <param name="size">
    /// The larger value is the length of ground that has to be visible. The x value also tells how far the area reaches from its centre.
    /// </param>
    /// <param name="tilt">Angle in degrees between straight down and the direction of the camera.</param>
    /// <param name="margin">Factor for the visible length. Values above 1 raise the camera and move it back from the centre.</param>
    /// <param name="lowest">Smallest height of the camera.</param>
    static Vector3 Frame(Camera camera, Vector2 size, Vector2 center, float tilt, float margin, float lowest)
    {
        var visibleLength = MathF.Max(size.X, size.Y) * margin;
        var nearAngle = tilt - camera.FieldOfView / 2f;
        var farAngle = nearAngle + camera.FieldOfView;
        // At height 1, a ray with this angle from straight down meets the ground at a distance of tan(angle).
        var visibleLengthAtHeightOne = MathF.Tan(farAngle * Maths.DegToRad) - MathF.Tan(nearAngle * Maths.DegToRad);
        var height = visibleLength / visibleLengthAtHeightOne;
        if (height > HighestCamera) return default;
        // The camera looks along the negative x axis, so the far edge of the area has the smallest x (center.X - size.X / 2). Place the
        // camera half of the visible length before this edge. This is an approximation that ignores the tilt.
        var x = visibleLength / 2f + center.X - size.X / 2f;
        return new(x, MathF.Max(height, lowest), center.Y);
    }
}
