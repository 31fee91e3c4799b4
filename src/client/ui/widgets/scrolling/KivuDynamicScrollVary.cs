namespace Trelm.UI;

/// <summary>A long list in one column or row, with cells of different lengths.</summary>
public sealed class KivuDynamicScrollVary : LongList
{
    /// <summary>Strength of the spring that scrolls to the first item. It is so high that the list arrives within a few frames.</summary>
    const float ScrollToTopSpeed = 100f;

    /// <summary>Position of the first cell.</summary>
    public Vector2 m_offset;

    /// <summary>Number of additional cells after the last visible one.</summary>
    public int m_ExtraCnt;

    /// <summary>Number of cells that are created in advance.</summary>
    public int m_defaultPoolSize;

    /// <summary>Optional animation with which the cells appear after the list was filled.</summary>
    public KivuDynamicScrollInitEffectBase? m_initEffectBase;

    /// <summary>Length of each cell in the scrolling direction.</summary>
    float[] m_lengths = [];

    /// <summary>Start of each cell in the scrolling direction, followed by the end of the last cell.</summary>
    float[] cellStarts = [0f];

    /// <summary>Length of the view in the scrolling direction.</summary>
    float viewLength;

    /// <summary>
    /// True until the items of the last initialisation have been shown. Only then do their cells play the entrance effect.
    /// </summary>
    bool hasNewItems;

    /// <summary>Fills the list.</summary>
    /// <param name="lengths">Length of each cell in the scrolling direction. There are as many items as lengths.</param>
    /// <param name="fillItemAction">Called to fill a cell. Receives the cell's object and the index of the item to show.</param>
    /// <param name="force2Top">True to scroll to the first item. Otherwise the list keeps its scroll position.</param>
    [Exposed]
    public void InitDynamicScroll(float[] lengths, Action<GameObject, int>? fillItemAction, bool force2Top)
    {
        m_lengths = lengths;
        cellStarts = new float[lengths.Length + 1];
        for (var i = 0; i < lengths.Length; i++) cellStarts[i + 1] = cellStarts[i] + lengths[i];
        if (force2Top) Move2Pos(Vector3.Zero, ScrollToTopSpeed);
        BuildPool(m_defaultPoolSize);
        hasNewItems = true;
        Fill(lengths.Length, fillItemAction);
    }

    /// <summary>Scrolls smoothly to a position.</summary>
    /// <param name="speed">With a speed s, the share e^(-s) of the way is left after one second.</param>
    [Exposed]
    public void Move2Pos(Vector3 position, float speed)
    {
        if (m_scroll.IsAlive()) m_scroll.StartSpring(position, speed);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        BuildPool(m_defaultPoolSize);
    }

    protected override void OnFilled()
    {
        // The new cells enter with an effect, except for the last one, which simply appears.
        if (hasNewItems) StartEntrance(m_initEffectBase, EndIndex - 1);
        hasNewItems = false;
    }

    protected override void OnViewResized(Vector2 size) => viewLength = isVertical ? size.Y : size.X;

    /// <summary>Returns the indices of the first and the last item that need a cell: all in view, and the extra ones after them.</summary>
    protected override (int Start, int End) FindItemsInView(Vector3 scrolled)
    {
        // Scrolling forward moves the content up, or to the left (negative x) in a horizontal list.
        var viewStart = isVertical ? MathF.Max(scrolled.Y, 0f) : MathF.Abs(MathF.Min(scrolled.X, 0f));
        // The last entry of cellStarts is the end of the list. The view can lie beyond it for a few frames, when a new list is shorter and
        // scrolls to its beginning. So show the first cells there.
        if (viewStart > cellStarts[^1]) viewStart = 0f;
        var start = FindFirstCellAt(viewStart);
        var end = start;
        while (end + 1 < m_lengths.Length && cellStarts[end + 1] <= viewStart + viewLength) end++;
        return (start, Math.Min(end + m_ExtraCnt, m_lengths.Length - 1));
    }

    protected override Vector3 PositionOf(int index) =>
        isVertical ? new(m_offset.X, m_offset.Y - cellStarts[index], 0f) : new(m_offset.X + cellStarts[index], m_offset.Y, 0f);

    protected override Vector2 SizeOf(int index) => isVertical ? new(0f, m_lengths[index]) : new(m_lengths[index], 0f);

    /// <summary>Returns the index of the first cell that ends at or after a position.</summary>
    int FindFirstCellAt(float position)
    {
        // The end of a cell is the start of the next one. So search the ends, which are all entries but the first.
        var end = Array.BinarySearch(cellStarts, 1, m_lengths.Length, position);
        // If no cell ends exactly at the position, the result is the complement of the first end after it.
        if (end < 0) return ~end - 1;
        // Cells without length end at the same position as the cell before them. Go back to the first cell that ends here.
        while (end > 1 && cellStarts[end - 1] == position) end--;
        return end - 1;
    }
}
