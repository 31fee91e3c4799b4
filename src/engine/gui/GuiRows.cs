namespace Trelm.Engine;

/// <summary>
/// Arranges controls in an area from left to right, row by row. <see cref="Break"/> starts the next row, which begins below the tallest
/// control of the row before.
/// </summary>
public struct GuiRows(Rect area, float rowHeight)
{
    /// <summary>Distance between controls in pixels.</summary>
    const float Gap = 2f;

    /// <summary>Position of the next control, from the top left of the area.</summary>
    float x, y;

    /// <summary>Height of the tallest control in the current row.</summary>
    float rowHeightSoFar;

    /// <summary>Height of all rows so far.</summary>
    public readonly float Height => y + rowHeightSoFar;

    /// <summary>Returns the area for the next control of the row.</summary>
    /// <param name="width">Width of the control. By default it takes the rest of the row.</param>
    /// <param name="height">Height of the control. By default it is the usual row height.</param>
    public Rect Next(float width = float.MaxValue, float height = 0f)
    {
        Rect place = new(area.X + x, area.Y + y, MathF.Min(width, area.Width - x), height > 0f ? height : rowHeight);
        x += place.Width + Gap;
        rowHeightSoFar = MathF.Max(rowHeightSoFar, place.Height);
        return place;
    }

    /// <summary>Starts the next row.</summary>
    public void Break()
    {
        y += rowHeightSoFar + Gap;
        x = 0f;
        rowHeightSoFar = 0f;
    }
}
