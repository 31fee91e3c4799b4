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
        // Frame() makes the larger of the two values visible. If the area is longer in x, this is its length in x, and the other value is
        // left out (0). If it is longer in z, this is its length in z. A picture that is higher than wide needs more than this: the length
        // divided by the aspect ratio, because the camera looks along the x axis, and z runs across the narrow picture.
        size = size.Y > size.X ? new(size.Y / camera.Aspect, size.Y) : new(size.X, 0f);
        // Show twice the size, so that the surroundings are visible as well. The margin is needed in addition, because it also moves the
        // camera back from the centre: a tilted camera looks ahead and not straight down.
        return Frame(camera, size * 2f, center, tilt: 35f, margin: 1.3f, lowest: 250f);
    }

    /// <summary>Like <see cref="CalcCameraFocusBound"/>, but for a camera that draws to a texture.</summary>
    /// <inheritdoc cref="CalcCameraFocusBound"/>
    public static Vector3 CalcCameraFocusBoundInRT(Camera camera, float[] table)
    {
        var (size, center) = ReadBounds(table);
        // Frame() makes the larger of the two values visible. If the area is longer in x, this is its length in x or twice its length in z.
        // Otherwise, it is the length in z, and the other value is left out (0).
        size = size.X > size.Y ? new(size.X, size.Y * 2f) : new(size.Y, 0f);
        // Show a little more than the area.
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
    /// <param name="size">Its x is the length of the area in x. The larger one of its values has to be visible.</param>
    /// <param name="tilt">Angle in degrees between straight down and the direction of the camera.</param>
    /// <param name="margin">Factor by which the visible part of the ground is longer than the area.</param>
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
        // camera half of the visible length before this edge, as if it looked straight down and saw equally far to both sides.
        var x = visibleLength / 2f + center.X - size.X / 2f;
        return new(x, MathF.Max(height, lowest), center.Y);
    }
}
