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
        // Show twice the size, so that the surroundings are visible as well.
        size *= 2f;
        // The camera looks along the x axis, so x runs up the picture, and z runs across it. For an area that is longer in z, find the
        // length in x at which the length in z (size.Y) fits into the width of the picture. Aspect is this width divided by the height.
        var isLongerInZ = size.Y > size.X;
        var lengthInX = isLongerInZ ? size.Y / camera.Aspect : size.X;
        const float Margin = 1.3f;
        // In a wide picture, lengthInX is shorter than the area is in z. Then show the longer length, which leaves more space around it.
        var visibleLength = MathF.Max(lengthInX, size.Y) * Margin;
        return Frame(camera, visibleLength, lengthInX, center, tilt: 35f, lowest: 250f);
    }

    /// <summary>Like <see cref="CalcCameraFocusBound"/>, but for a camera that draws to a texture.</summary>
    /// <inheritdoc cref="CalcCameraFocusBound"/>
    public static Vector3 CalcCameraFocusBoundInRT(Camera camera, float[] table)
    {
        var (size, center) = ReadBounds(table);
        // Treat the area as a square with the length of its longer side, so that this side fits into the picture in both directions.
        // Chosen by eye: for an area that is longer in x, show at least twice its length in z.
        var longerSide = MathF.Max(size.X, size.Y);
        var isLongerInX = size.X > size.Y;
        var visibleLength = isLongerInX ? MathF.Max(size.X, size.Y * 2f) : longerSide;
        // Leave a little space around the area.
        const float Margin = 1.2f;
        return Frame(camera, visibleLength * Margin, longerSide * Margin, center, tilt: 40f, lowest: 200f);
    }

    /// <summary>Returns the size and the centre of bounds that scripts pass as minimum x, maximum x, minimum z, maximum z.</summary>
    static (Vector2 Size, Vector2 Center) ReadBounds(float[] table)
    {
        Vector2 min = new(table[0], table[2]);
        Vector2 max = new(table[1], table[3]);
        return (max - min, (min + max) * 0.5f);
    }

    /// <summary>Returns the position of a tilted camera that looks at an area, or zero when the camera would be too high.</summary>
    /// <param name="visibleLength">Length of ground that the camera sees in x, which is the direction in which it looks.</param>
    /// <param name="areaLength">Length in x that the area needs in the picture. It is not greater than the visible length.</param>
    /// <param name="tilt">Angle in degrees between straight down and the direction of the camera.</param>
    /// <param name="lowest">Smallest height of the camera.</param>
    static Vector3 Frame(Camera camera, float visibleLength, float areaLength, Vector2 center, float tilt, float lowest)
    {
        var nearAngle = tilt - camera.FieldOfView / 2f;
        var farAngle = nearAngle + camera.FieldOfView;
        // At height 1, a ray with this angle from straight down meets the ground at a distance of tan(angle).
        var visibleLengthAtHeightOne = MathF.Tan(farAngle * Maths.DegToRad) - MathF.Tan(nearAngle * Maths.DegToRad);
        var height = visibleLength / visibleLengthAtHeightOne;
        if (height > HighestCamera) return default;
        // Start above the centre of the area. If more than the area is visible, move the camera back by half of the difference. Back means
        // a greater x, because the camera looks along the negative x axis. This is an estimate that does not consider the tilt, so the side
        // of the area that is nearer to the camera can lie outside of the picture.
        var x = visibleLength / 2f + center.X - areaLength / 2f;
        return new(x, MathF.Max(height, lowest), center.Y);
    }
}
