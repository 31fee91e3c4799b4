namespace Trelm.UI;

/// <summary>
/// A long grid whose cells are children of its own object. The scroll area around it may also contain other content and further grids.
/// </summary>
public sealed class KivuDynamicGridView : LongList
{
    static readonly List<KivuDynamicGridView> shown = [];

    public Int2 m_cellSize;

    /// <summary>Number of cells in a line, or 0 for as many as fit into the view.</summary>
    public int m_rowCol;

    int m_calcRowCol = 1;

    /// <summary>Position of the start of the view in the panel's space: its top when scrolling vertically, else its left side.</summary>
    int m_scrollHeadPos;
    Int2 m_scrollSize;

    protected override Transform cellParent => Transform;
    protected override int across => m_calcRowCol;

    /// <param name="fillItemAction">Called to fill a cell. Receives the cell's object and the index of the item to show.</param>
    [Exposed]
    public void InitDynamicGridView(int dataCnt, Action<GameObject, int>? fillItemAction)
    {
        FindScroll();
        Fill(dataCnt, fillItemAction);
    }

    protected override void OnEnabled()
    {
        shown.Add(this);
        FindScroll();
        base.OnEnabled();
        Layout(force: false);
    }

    protected override void OnDisabled() => shown.Remove(this);

    protected override void OnView(Vector2 size)
    {
        var panel = m_scroll!.panel;
        // Measure the region as it lies before any scrolling. Only ownRegion leaves out the scroll offset.
        var region = panel.clipping == Clipping.None ? panel.shownRegion : panel.ownRegion;
        m_scrollSize = new((int)size.X, (int)size.Y);
        m_scrollHeadPos = (int)(isVertical ? region.Y + region.W / 2f : region.X - region.Z / 2f);
        if (m_cellSize.X <= 0 || m_cellSize.Y <= 0) return;
        m_calcRowCol = Math.Max(1, m_rowCol != 0 ? m_rowCol : isVertical ? m_scrollSize.X / m_cellSize.X : m_scrollSize.Y / m_cellSize.Y);
    }

    protected override (int Start, int End) RangeAt(Vector3 scrolled)
    {
        if (m_cellSize.X <= 0 || m_cellSize.Y <= 0) return (0, -1);
        var lines = (DataListCount + across - 1) / across;
        // Start and end of the view, as distances from the start of the grid in the scrolling direction.
        int pitch, begin, end;
        if (isVertical)
        {
            var head = m_scrollHeadPos - (int)Transform.LocalPosition.Y;
            pitch = m_cellSize.Y;
            begin = Math.Max(0, (int)scrolled.Y - head);
            end = Math.Min((int)scrolled.Y + m_scrollSize.Y - head, lines * pitch);
        }
        else
        {
            var head = m_scrollHeadPos - (int)Transform.LocalPosition.X;
            pitch = m_cellSize.X;
            begin = Math.Max(0, head - (int)scrolled.X);
            end = Math.Min(head - (int)scrolled.X + m_scrollSize.X, lines * pitch);
        }
        return (begin / pitch * across, Math.Clamp(across * ((int)MathF.Ceiling((float)end / pitch) + 1), 0, DataListCount) - 1);
    }

    protected override Bounds MeasureAll()
    {
        var area = m_scroll!.Transform;
        var all = WidgetBounds.Relative(area, area, except: static widget => widget.Object.GetAbove<KivuDynamicGridView>() is not null);
        foreach (var grid in shown)
        {
            if (grid.m_scroll != m_scroll || grid.DataListCount == 0) continue;
            var cells = grid.MeasureCells().Transformed(area.WorldToLocal * grid.Transform.LocalToWorld);
            if (all.Size == Vector3.Zero) all = cells;
            else all.Encapsulate(cells);
        }
        return all;
    }

    protected override Vector3 PlaceOf(int index)
    {
        int line = index / across, place = index % across;
        return isVertical
            ? new(m_cellSize.X * place - (across - 1) * m_cellSize.X / 2f, -m_cellSize.Y * line, 0f)
            : new(m_cellSize.X * line, (across - 1) * m_cellSize.Y / 2f - m_cellSize.Y * place, 0f);
    }

    protected override Vector2 SizeOf(int index) => m_cellSize;

    void FindScroll()
    {
        if (!m_scroll.IsAlive()) m_scroll = Object.GetAbove<ScrollArea>();
    }
}
