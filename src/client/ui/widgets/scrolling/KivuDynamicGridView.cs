namespace Trelm.UI;

/// <summary>
/// A long grid whose cells are children of its own object. The scroll area around it may also contain other content and further grids.
/// </summary>
public sealed class KivuDynamicGridView : LongList
{
    /// <summary>All enabled grids. The scroll area needs the size of every grid that it contains.</summary>
    static readonly List<KivuDynamicGridView> activeGrids = [];

    /// <summary>Distance from one cell to the next, horizontally and vertically.</summary>
    public Int2 m_cellSize;

    /// <summary>
    /// Number of cells in a row, or in a column when scrolling horizontally. With 0, there are as many as fit into the view.
    /// </summary>
    public int m_rowCol;

    /// <summary>Number of cells in a line, as set by <see cref="m_rowCol"/> or computed from the size of the view.</summary>
    int m_calcRowCol = 1;

    /// <summary>
    /// Position at which the view starts before any scrolling, in the panel's space: its top when scrolling vertically, else its left side.
    /// </summary>
    int m_scrollHeadPos;

    /// <summary>Width and height of the view, in UI units.</summary>
    Int2 m_scrollSize;

    protected override Transform cellParent => Transform;
    protected override int cellsPerLine => m_calcRowCol;

    /// <summary>Fills the grid.</summary>
    /// <param name="dataCnt">Number of items.</param>
    /// <param name="fillItemAction">Called to fill a cell. Receives the cell's object and the index of the item to show.</param>
    [Exposed]
    public void InitDynamicGridView(int dataCnt, Action<GameObject, int>? fillItemAction)
    {
        FindScroll();
        Fill(dataCnt, fillItemAction);
    }

    protected override void OnEnabled()
    {
        activeGrids.Add(this);
        FindScroll();
        base.OnEnabled();
        Layout(force: false);
    }

    protected override void OnDisabled() => activeGrids.Remove(this);

    /// <summary>Measures the view, and computes how many cells fit into a line.</summary>
    protected override void OnViewResized(Vector2 size)
    {
        var panel = m_scroll!.panel;
        // Measure the region without the scroll offset, as ownRegion contains it. Panels without clipping have no ownRegion, so use their
        // shownRegion, which has no scroll offset either.
        var region = panel.clipping == Clipping.None ? panel.shownRegion : panel.ownRegion;
        m_scrollSize = new((int)size.X, (int)size.Y);
        // X and Y are the centre of the region, Z is its width and W its height.
        // The grid begins at the top of the region, or at its left side when scrolling horizontally.
        m_scrollHeadPos = (int)(isVertical ? region.Y + region.W / 2f : region.X - region.Z / 2f);
        if (m_cellSize.X <= 0 || m_cellSize.Y <= 0) return;
        var fittingCount = isVertical ? m_scrollSize.X / m_cellSize.X : m_scrollSize.Y / m_cellSize.Y;
        // The template can set the number of cells in a line (m_rowCol). With 0, a line has as many as fit.
        m_calcRowCol = Math.Max(1, m_rowCol != 0 ? m_rowCol : fittingCount);
    }

    /// <summary>Returns the indices of the first and the last item that need a cell: all in view, and those in one more line.</summary>
    protected override (int Start, int End) FindItemsInView(Vector3 scrolled)
    {
        // A grid whose cells have no size shows nothing, which is an empty range.
        if (m_cellSize.X <= 0 || m_cellSize.Y <= 0) return (0, -1);
        // All lengths are measured in the scrolling direction. viewStart is the part of this grid that was scrolled out of the view. It is
        // negative while the grid begins within the view or after it.
        int cellLength, viewStart, viewLength;
        if (isVertical)
        {
            // m_scrollHeadPos is the top of the view. Y points up, so the grid has a smaller y, and scrolling forward moves the content to
            // a greater y.
            var distanceBeforeScrolling = m_scrollHeadPos - (int)Transform.LocalPosition.Y;
            cellLength = m_cellSize.Y;
            viewStart = (int)scrolled.Y - distanceBeforeScrolling;
            viewLength = m_scrollSize.Y;
        }
        else
        {
            // X points to the right, and scrolling forward moves the content to the left. So both signs are the opposite ones here.
            var distanceBeforeScrolling = (int)Transform.LocalPosition.X - m_scrollHeadPos;
            cellLength = m_cellSize.X;
            viewStart = -(int)scrolled.X - distanceBeforeScrolling;
            viewLength = m_scrollSize.X;
        }

        var lineCount = (DataListCount + cellsPerLine - 1) / cellsPerLine;
        var visibleStart = Math.Max(0, viewStart);
        var visibleEnd = Math.Min(viewStart + viewLength, lineCount * cellLength);
        var firstLine = visibleStart / cellLength;
        // Keep cells for one line more than what is visible.
        var endLine = (int)MathF.Ceiling((float)visibleEnd / cellLength) + 1;
        return (firstLine * cellsPerLine, Math.Clamp(endLine * cellsPerLine, 0, DataListCount) - 1);
    }

    /// <summary>Returns the area of everything in the scroll area: all grids with all their items, and the other content.</summary>
    protected override Bounds MeasureAll()
    {
        var area = m_scroll!.Transform;
        // Grids have cells only for the items in view. So measure the other widgets first, and then add the full size of each grid.
        var content = WidgetBounds.Relative(area, area, except: static widget => widget.Object.GetAbove<KivuDynamicGridView>() is not null);
        foreach (var grid in activeGrids)
        {
            if (grid.m_scroll != m_scroll || grid.DataListCount == 0) continue;
            var cells = grid.MeasureCells().Transformed(area.WorldToLocal * grid.Transform.LocalToWorld);
            if (content.Size == Vector3.Zero) content = cells;
            else content.Encapsulate(cells);
        }
        return content;
    }

    /// <summary>
    /// Returns the position of an item's cell. Lines are rows when the list scrolls vertically, else columns. The cells of a line are
    /// centred around the position 0.
    /// </summary>
    protected override Vector3 PositionOf(int index)
    {
        int line = index / cellsPerLine, indexInLine = index % cellsPerLine;
        if (isVertical)
        {
            var halfLineWidth = (cellsPerLine - 1) * m_cellSize.X / 2f;
            return new(m_cellSize.X * indexInLine - halfLineWidth, -m_cellSize.Y * line, 0f);
        }
        var halfLineHeight = (cellsPerLine - 1) * m_cellSize.Y / 2f;
        return new(m_cellSize.X * line, halfLineHeight - m_cellSize.Y * indexInLine, 0f);
    }

    protected override Vector2 SizeOf(int index) => m_cellSize;

    /// <summary>Finds the scroll area around the grid, unless it is known.</summary>
    void FindScroll()
    {
        if (!m_scroll.IsAlive()) m_scroll = Object.GetAbove<ScrollArea>();
    }
}
