namespace Trelm.UI;

/// <summary>A long list with cells of equal size, arranged in rows and columns.</summary>
public sealed class KivuDynamicScroll : LongList
{
    /// <summary>True to hide the template of the cells when it is an object in the scene.</summary>
    public bool m_hidePrefab = true;

    /// <summary>Distance from one cell to the next, horizontally and vertically.</summary>
    public Vector2 m_cellSize;

    /// <summary>Position of the centre of the first row, or of the first column when scrolling horizontally.</summary>
    public Vector2 m_offset;

    /// <summary>Number of rows (X) and columns (Y) in view. Below 1, as many as fit into the view are used.</summary>
    public Vector2 m_onePageItemCnt;

    /// <summary>
    /// Number of additional rows, or columns when scrolling horizontally, that have cells although they are outside of the view.
    /// </summary>
    public int m_ExtraCnt;

    /// <summary>Optional animation with which the cells appear after the list was filled.</summary>
    public KivuDynamicScrollInitEffectBase? m_initEffectBase;

    /// <summary>Number of rows and columns in view.</summary>
    int rows, columns;

    protected override int cellsPerLine => isVertical ? columns : rows;

    /// <summary>Fills the list.</summary>
    /// <param name="dataCnt">Number of items.</param>
    /// <param name="fillItemAction">Called to fill a cell. Receives the cell's object and the index of the item to show.</param>
    /// <param name="force2Top">True to scroll to the first item. Otherwise the list keeps its scroll position.</param>
    [Exposed]
    public void InitDynamicScroll(int dataCnt, Action<GameObject, int>? fillItemAction, bool force2Top)
    {
        if (force2Top) Move2Pos(Vector3.Zero, 0f);
        Fill(dataCnt, fillItemAction);
    }

    /// <summary>Scrolls to a position at once. The speed is not used.</summary>
    [Exposed]
    public void Move2Pos(Vector3 position, float speed)
    {
        if (m_scroll.IsAlive()) m_scroll.MoveTo(position);
    }

    protected override void HidePrefab()
    {
        if (m_hidePrefab) base.HidePrefab();
    }

    protected override void OnFilled() => StartEntrance(m_initEffectBase, EndIndex);

    /// <summary>Computes how many rows and columns fit into the view, and creates as many cells.</summary>
    protected override void OnViewResized(Vector2 size)
    {
        var isHorizontal = m_scroll!.movement == ScrollArea.Movement.Horizontal;
        // The template can set the number of rows (X) and columns (Y). If it is below 1, compute how many fit into the view.
        rows = m_onePageItemCnt.X >= 1f ? (int)m_onePageItemCnt.X : CountFitting(size.Y, m_cellSize.Y, isVertical);
        columns = m_onePageItemCnt.Y >= 1f ? (int)m_onePageItemCnt.Y : CountFitting(size.X, m_cellSize.X, isHorizontal);
        BuildPool(rows * columns);

        // In the scrolling direction, count partly visible cells as well, and the additional ones outside of the view (m_ExtraCnt). In the
        // other direction, only whole cells fit.
        int CountFitting(float viewSize, float cellSize, bool isScrollingDirection)
        {
            var count = MathF.Round(viewSize) / MathF.Max(1f, MathF.Round(cellSize));
            if (isScrollingDirection) return Math.Max(1, (int)MathF.Ceiling(count)) + m_ExtraCnt;
            return Math.Max(1, (int)MathF.Floor(count));
        }
    }

    /// <summary>Returns the indices of the first and the last item that need a cell: all in view, and those in the extra lines.</summary>
    protected override (int Start, int End) FindItemsInView(Vector3 scrolled)
    {
        // A list whose cells have no size shows nothing, which is an empty range.
        if (m_cellSize.X <= 0f || m_cellSize.Y <= 0f) return (0, -1);
        // Number of lines that were scrolled out of the view, which includes a fraction for a partly visible line. Scrolling forward moves
        // the content up, or to the left (negative x) in a horizontal list.
        var scrolledLines = isVertical ? MathF.Max(scrolled.Y, 0f) / m_cellSize.Y : MathF.Abs(MathF.Min(scrolled.X, 0f)) / m_cellSize.X;
        var visibleLineCount = isVertical ? rows : columns;
        var firstLine = (int)MathF.Floor(scrolledLines);
        // Keep cells for some more lines after the view (m_ExtraCnt). visibleLineCount may already include such lines, but this does no
        // harm, because the player does not see them.
        var endLine = (int)MathF.Ceiling(scrolledLines) + visibleLineCount + m_ExtraCnt;
        return (firstLine * cellsPerLine, Math.Min(endLine * cellsPerLine - 1, DataListCount - 1));
    }

    /// <summary>
    /// Returns the position of an item's cell. Lines are rows when the list scrolls vertically, else columns. The cells of a line are
    /// centred around <see cref="m_offset"/>.
    /// </summary>
    protected override Vector3 PositionOf(int index)
    {
        int line = index / cellsPerLine, indexInLine = index % cellsPerLine;
        if (isVertical)
        {
            var halfLineWidth = (cellsPerLine - 1) * m_cellSize.X / 2f;
            return new(m_offset.X + m_cellSize.X * indexInLine - halfLineWidth, m_offset.Y - m_cellSize.Y * line, 0f);
        }
        var halfLineHeight = (cellsPerLine - 1) * m_cellSize.Y / 2f;
        return new(m_offset.X + m_cellSize.X * line, m_offset.Y - m_cellSize.Y * indexInLine + halfLineHeight, 0f);
    }

    protected override Vector2 SizeOf(int index) => m_cellSize;
}
