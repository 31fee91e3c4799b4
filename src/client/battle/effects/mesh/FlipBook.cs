namespace Trelm.Battle;

/// <summary>Pictures side by side in one texture, in rows from its top down.</summary>
static class FlipBook
{
    /// <summary>Where one of them lies, as "_MainTex_ST" wants it.</summary>
    public static Vector4 Place(int columns, int rows, int frame)
    {
        columns = Math.Max(1, columns);
        rows = Math.Max(1, rows);
        return new(1f / columns, 1f / rows, (float)(frame % columns) / columns, (float)(rows - frame / columns - 1) / rows);
    }
}
