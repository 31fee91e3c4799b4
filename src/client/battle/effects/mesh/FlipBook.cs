namespace Trelm.Battle;

/// <summary>Calculations for a texture that contains several pictures, in rows from top to bottom.</summary>
static class FlipBook
{
    /// <summary>
    /// Returns the part of the texture that contains one picture: its size (XY) and its position (ZW), as the shader property "_MainTex_ST"
    /// expects them.
    /// </summary>
    /// <param name="frame">Index of the picture, counted from the left in each row and from the top row down.</param>
    public static Vector4 Place(int columns, int rows, int frame)
    {
        columns = Math.Max(1, columns);
        rows = Math.Max(1, rows);
        var column = frame % columns;
        // The rows are counted from the top, but texture coordinates from the bottom.
        var rowFromBottom = rows - frame / columns - 1;
        return new(1f / columns, 1f / rows, (float)column / columns, (float)rowFromBottom / rows);
    }
}
