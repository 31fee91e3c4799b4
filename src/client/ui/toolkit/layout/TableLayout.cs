namespace Trelm.UI;

/// <summary>Rows and columns that fit their widest and highest content.</summary>
public sealed class TableLayout : ChildLayout
{
    /// <summary>0 puts all into one row.</summary>
    public int columns;

    /// <summary>Around each cell.</summary>
    public Vector2 padding;

    /// <summary>It was to be placed while hidden, when its cells can't be measured.</summary>
    bool isDue;

    /// <summary>At once for whoever measures it now, and again later.</summary>
    protected override void OnEnabled()
    {
        if (!isDue) return;
        Reposition();
        isDue = true;
    }

    /// <summary>By now its cells have come to life, too.</summary>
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
            // left aligned in its column, centred in its row
            list[i].LocalPosition = new(x + padding.X - cells[i].Min.X, y - heights[row] * 0.5f - cells[i].Center.Y, list[i].LocalPosition.Z);
            x += widths[column];
        }
        Settle();
        onPlaced?.Invoke();
        AnchoredRect.UpdateAnchors(Object);
    }
}
