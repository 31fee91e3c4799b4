namespace Trelm.Battle;

/// <summary>Calculations for a texture that contains several pictures, in rows from top to bottom.</summary>
static class FlipBook
{
    /// <summary>
    /// Returns the scale and offset of the texture coordinates that select one picture, in the format of the shader property "_MainTex_ST".
    /// </summary>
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
