using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>Where a camera stands to show a part of the map, and how a route enters the screen.</summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>Framing that needs a higher camera is given up.</summary>
    const float HighestFrame = 3200f;

    /// <summary>0 for a route that starts on the screen, 1 for one that never enters it, else how much of it lies before.</summary>
    public static float GetLineInScreenPercent(Camera camera, Vector3 startPos, Vector3 endPos) =>
        TestLineInScreen.GetLineScreenColliderPercent(camera, startPos, endPos);

    /// <summary>A place from which the camera shows a part of the ground; zero where that would be too high.</summary>
    /// <param name="table">Least and greatest x, then least and greatest z.</param>
    public static Vector3 CalcCameraFocusBound(Camera camera, float[] table)
    {
        var (size, center) = Area(table);
        size = size.Y > size.X ? new(size.Y / camera.Aspect, size.Y) : new(size.X, 0f);
        return Frame(camera, size * 2f, center, tilt: 35f, margin: 1.3f, lowest: 250f);
    }

    /// <summary>The same for a camera that draws into a picture.</summary>
    /// <inheritdoc cref="CalcCameraFocusBound"/>
    public static Vector3 CalcCameraFocusBoundInRT(Camera camera, float[] table)
    {
        var (size, center) = Area(table);
        size = size.X > size.Y ? new(size.X, size.Y * 2f) : new(size.Y, 0f);
        return Frame(camera, size * 1.2f, center, tilt: 40f, margin: 1f, lowest: 200f);
    }

    static (Vector2 Size, Vector2 Center) Area(float[] table)
    {
        Vector2 min = new(table[0], table[2]), max = new(table[1], table[3]);
        return (max - min, (min + max) * 0.5f);
    }

    /// <param name="tilt">Degrees between the straight view down and the middle of the view.</param>
    static Vector3 Frame(Camera camera, Vector2 size, Vector2 center, float tilt, float margin, float lowest)
    {
        var reach = MathF.Max(size.X, size.Y) * margin;
        float near = tilt - camera.FieldOfView / 2f, far = near + camera.FieldOfView;
        var height = reach / (MathF.Tan(far * Maths.DegToRad) - MathF.Tan(near * Maths.DegToRad));
        return height > HighestFrame ? default : new(reach / 2f + center.X - size.X / 2f, MathF.Max(height, lowest), center.Y);
    }
}
