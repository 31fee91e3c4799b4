namespace Trelm.Engine;

/// <summary>Hands out the places of an area from the left, row by row. A row is as high as the highest control in it.</summary>
public struct GuiRows(Rect area, float rowHeight)
{
    const float Gap = 2f;

    float x, y, highest;

    /// <summary>How far down the places reach.</summary>
    public readonly float Height => y + highest;

    /// <summary>The next place of the row.</summary>
    /// <param name="width">What is left of the row when none is given.</param>
    /// <param name="height">That of a usual row when none is given.</param>
    public Rect Next(float width = float.MaxValue, float height = 0f)
    {
        Rect place = new(area.X + x, area.Y + y, MathF.Min(width, area.Width - x), height > 0f ? height : rowHeight);
        x += place.Width + Gap;
        highest = MathF.Max(highest, place.Height);
        return place;
    }

    /// <summary>Goes on at the left of the next row.</summary>
    public void Break()
    {
        y += highest + Gap;
        (x, highest) = (0f, 0f);
    }
}
