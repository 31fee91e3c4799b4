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
    bool isPostponed;

    /// <summary>Runs a postponed layout at once, for callers that measure the table in the same frame.</summary>
    protected override void OnEnabled()
    {
        if (!isPostponed) return;
        Reposition();
        // Some cells may not be enabled yet, and could not be measured. So let OnLateFrame() repeat the layout.
        isPostponed = true;
    }

    /// <summary>Runs a postponed layout. In the late phase all cells of a newly shown table are enabled and can be measured.</summary>
    protected override void OnLateFrame()
    {
        if (isPostponed) Reposition();
    }

    /// <summary>Measures and places all children, or postpones this until the table is active.</summary>
    public override void Reposition()
    {
        isPostponed = !Object.ActiveInHierarchy;
        if (isPostponed) return;
        var list = GetCells();
        // Without a number of columns, all children are in one row.
        var cellsPerRow = columns > 0 ? columns : Math.Max(1, list.Count);
        var columnWidths = new float[Math.Min(cellsPerRow, list.Count)];
        var rowHeights = new float[(list.Count + cellsPerRow - 1) / cellsPerRow];
        // First find the size of each column and row.
        var cells = new Bounds[list.Count];
        for (var i = 0; i < list.Count; i++)
        {
            var column = i % cellsPerRow;
            var row = i / cellsPerRow;
            // The child is measured in its own space, which does not include its scale.
            var bounds = WidgetBounds.Relative(list[i], list[i]);
            cells[i] = new(bounds.Center * list[i].LocalScale, bounds.Extents * list[i].LocalScale);
            columnWidths[column] = MathF.Max(columnWidths[column], cells[i].Size.X + padding.X * 2f);
            rowHeights[row] = MathF.Max(rowHeights[row], cells[i].Size.Y + padding.Y * 2f);
        }

        // Then place the children. Left and top are the position of the current cell.
        var left = 0f;
        var top = 0f;
        for (var i = 0; i < list.Count; i++)
        {
            var column = i % cellsPerRow;
            var row = i / cellsPerRow;
            var isNextRow = column == 0 && row > 0;
            if (isNextRow)
            {
                left = 0f;
                top -= rowHeights[row - 1];
            }
            // Each child is aligned to the left of its column and centred vertically in its row.
            var x = left + padding.X - cells[i].Min.X;
            var y = top - rowHeights[row] * 0.5f - cells[i].Center.Y;
            list[i].LocalPosition = new(x, y, list[i].LocalPosition.Z);
            left += columnWidths[column];
        }
        FinishLayout();
        onPlaced?.Invoke();
        AnchoredRect.UpdateAnchors(Object);
    }
}
