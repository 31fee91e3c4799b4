namespace Trelm.UI;

/// <summary>
/// Arranges the children in a table. Each column is as wide as its widest child, and each row as high as its highest child.
/// </summary>
public sealed class TableLayout : ChildLayout
{
    /// <summary>Number of columns. 0 puts all children into one row.</summary>
    public int columns;

    /// <summary>Empty space on each side of a cell.</summary>
    public Vector2 padding;

    /// <summary>
    /// True when a layout was requested while the table was hidden. Hidden cells cannot be measured, so the layout has to wait.
    /// </summary>
    bool isDue;

    /// <summary>
    /// Runs a postponed layout at once, for callers that measure the table in the same frame. The layout is repeated in the late phase,
    /// because some cells may not be enabled yet.
    /// </summary>
    protected override void OnEnabled()
    {
        if (!isDue) return;
        Reposition();
        isDue = true;
    }

    /// <summary>Runs a postponed layout. In the late phase all cells of a newly shown table are enabled and can be measured.</summary>
    protected override void OnLateFrame()
    {
        if (isDue) Reposition();
    }

    public override void Reposition()
    {
        isDue = !Object.ActiveInHierarchy;
        if (isDue) return;
        var list = GetCells();
        var perRow = columns > 0 ? columns : Math.Max(1, list.Count);
        var widths = new float[Math.Min(perRow, list.Count)];
        var heights = new float[(list.Count + perRow - 1) / perRow];
        var cells = new Bounds[list.Count];
        for (var i = 0; i < list.Count; i++)
        {
            var bounds = WidgetBounds.Relative(list[i], list[i]);
            cells[i] = new(bounds.Center * list[i].LocalScale, bounds.Extents * list[i].LocalScale);
            widths[i % perRow] = MathF.Max(widths[i % perRow], cells[i].Size.X + padding.X * 2f);
            heights[i / perRow] = MathF.Max(heights[i / perRow], cells[i].Size.Y + padding.Y * 2f);
        }
        float x = 0f, y = 0f;
        for (var i = 0; i < list.Count; i++)
        {
            var (column, row) = (i % perRow, i / perRow);
            if (column == 0 && row > 0) (x, y) = (0f, y - heights[row - 1]);
            // Each child is aligned to the left of its column and centred vertically in its row.
            list[i].LocalPosition = new(x + padding.X - cells[i].Min.X, y - heights[row] * 0.5f - cells[i].Center.Y, list[i].LocalPosition.Z);
            x += widths[column];
        }
        Settle();
        onPlaced?.Invoke();
        AnchoredRect.UpdateAnchors(Object);
    }
}
