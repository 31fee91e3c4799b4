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
        // The camera looks along the x axis, so x runs up the picture, and z (size.Y) runs across it. The picture shows Aspect times as
        // much ground across as up. So the area fits across if at least size.Y / Aspect is visible in x.
        var isLongerInZ = size.Y > size.X;
        var fittingLength = isLongerInZ ? size.Y / camera.Aspect : size.X;
        // Chosen by eye: in x, the visible ground is at least as long as the longer side of the area, plus a margin. Frame() moves the
        // camera back by half of the difference between visibleLength and fittingLength.
        const float Margin = 1.3f;
        var visibleLength = MathF.Max(fittingLength, size.Y) * Margin;
        return Frame(camera, visibleLength, areaLength: fittingLength, center, tiltInDegrees: 35f, lowestHeight: 250f);
    }

    /// <summary>Like <see cref="CalcCameraFocusBound"/>, but for a camera that draws to a texture.</summary>
    /// <inheritdoc cref="CalcCameraFocusBound"/>
    public static Vector3 CalcCameraFocusBoundInRT(Camera camera, float[] table)
    {
        var (size, center) = ReadBounds(table);
        // The camera looks along the x axis, so x runs up the picture, and z (size.Y) runs across it. In x, the visible ground is as long
        // as the longer side of the area.
        var longerSide = MathF.Max(size.X, size.Y);
        var visibleLength = longerSide;
        // Chosen by eye: for an area that is longer in x, the visible length in x is at least twice the length of the area in z. Example:
        // for an area of 100 units in x and 80 in z, 160 units are visible in x, plus the margin below.
        var isLongerInX = size.X > size.Y;
        if (isLongerInX) visibleLength = MathF.Max(longerSide, size.Y * 2f);
        // Leave a little space around the area.
        const float Margin = 1.2f;
        return Frame(camera, visibleLength * Margin, longerSide * Margin, center, tiltInDegrees: 40f, lowestHeight: 200f);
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
    /// <param name="tiltInDegrees">Angle between straight down and the direction of the camera.</param>
    /// <param name="lowestHeight">Smallest height of the camera.</param>
    static Vector3 Frame(Camera camera, float visibleLength, float areaLength, Vector2 center, float tiltInDegrees, float lowestHeight)
    {
        var nearAngle = tiltInDegrees - camera.FieldOfView / 2f;
        var farAngle = nearAngle + camera.FieldOfView;
        // At height 1, a ray with this angle from straight down meets the ground at a distance of tan(angle).
        var visibleLengthAtHeightOne = MathF.Tan(farAngle * Maths.DegToRad) - MathF.Tan(nearAngle * Maths.DegToRad);
        var height = visibleLength / visibleLengthAtHeightOne;
        if (height > HighestCamera) return default;
        // The camera looks towards a smaller x. Move it back from the centre of the area by half of the length that is visible beyond the
        // area. This moves the area up in the picture. It is only an estimate that does not consider the tilt, so the near end of the area
        // can lie outside of the picture.
        var x = visibleLength / 2f + center.X - areaLength / 2f;
        return new(x, MathF.Max(height, lowestHeight), center.Y);
    }
}
