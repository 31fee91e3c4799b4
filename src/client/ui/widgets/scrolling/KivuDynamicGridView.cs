namespace Trelm.UI;

/// <summary>A long grid below its own object, which may have other content beside it in the same scroll area, and other grids.</summary>
public sealed class KivuDynamicGridView : LongList
{
    static readonly List<KivuDynamicGridView> shown = [];

    public Int2 m_cellSize;

    /// <summary>Cells in a line; 0 lets it follow from the view.</summary>
    public int m_rowCol;

    int m_calcRowCol = 1;

    /// <summary>Where the view begins in the panel's space: its top, or its left side.</summary>
    int m_scrollHeadPos;
    Int2 m_scrollSize;

    protected override Transform cellParent => Transform;
    protected override int across => m_calcRowCol;

    /// <param name="fillItemAction">Gets the cell's object and the index of its data.</param>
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
        // the region as it lies before any scrolling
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
        // how far the view has gone into the grid, and where it ends there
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
