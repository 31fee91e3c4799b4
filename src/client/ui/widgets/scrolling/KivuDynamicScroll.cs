namespace Trelm.UI;

/// <summary>Shows a long list of equal cells through the few that fit into its view, and has each filled by its owner when it comes up.</summary>
public sealed class KivuDynamicScroll : Component
{
    const float LeastMove = 0.1f;

    static readonly List<int> tmpDeletedItems = new(32);

    public ScrollArea? m_scroll;
    public GameObject? m_perfab;
    public bool m_hidePrefab = true;

    /// <summary>From one cell to the next.</summary>
    public Vector2 m_cellSize;

    /// <summary>Where the first cell stands.</summary>
    public Vector2 m_offset;

    /// <summary>Fixed numbers of rows and columns; below 1 they follow from the view.</summary>
    public Vector2 m_onePageItemCnt;

    /// <summary>Lines kept beyond the view.</summary>
    public int m_ExtraCnt;
    public KivuDynamicScrollInitEffectBase? m_initEffectBase;

    readonly Stack<GameObject> m_objPool = new();
    readonly Dictionary<int, GameObject> m_objShowingDict = [];
    readonly Dictionary<GameObject, int> shownIndices = [];
    Action<GameObject, int>? m_fillItemAction;
    Vector2 m_panelSize;
    Vector3 m_cachePos;
    int rows, columns;
    int m_curShowingCellStartIdx = int.MinValue, m_curShowingCellEndIdx = int.MinValue;

    [Exposed] public int StartIndex => m_curShowingCellStartIdx;
    [Exposed] public int EndIndex => m_curShowingCellEndIdx;

    /// <summary>Writing it changes the number alone: the cells follow with the next layout.</summary>
    [Exposed] public int DataListCount { get; set; }

    bool isVertical => m_scroll!.movement == ScrollArea.Movement.Vertical;

    /// <param name="fillItemAction">Gets the cell's object and the index of its data.</param>
    [Exposed]
    public void InitDynamicScroll(int dataCnt, Action<GameObject, int>? fillItemAction, bool force2Top)
    {
        HidePrefab();
        m_fillItemAction = fillItemAction;
        DataListCount = dataCnt;
        if (force2Top) Move2Pos(Vector3.Zero, 0f);
        m_curShowingCellStartIdx = int.MinValue;
        MeasureView();
        BuildPool();
        Layout(force: true);
    }

    /// <summary>Goes there at once; the speed plays no part.</summary>
    [Exposed]
    public void Move2Pos(Vector3 position, float speed)
    {
        if (!m_scroll.IsAlive()) return;
        m_scroll.StopSpring();
        m_scroll.glideSpeed = Vector2.Zero;
        m_scroll.MoveTo(position);
    }

    /// <summary>The data index that a cell shows; -1 when it shows none.</summary>
    [Exposed] public int GetIndex(GameObject cell) => shownIndices.GetValueOrDefault(cell, -1);

    /// <summary>The cell that shows the data index, or none.</summary>
    [Exposed] public GameObject? GetObjByIndex(int index) => m_objShowingDict.GetValueOrDefault(index);

    protected override void OnCreated() => HidePrefab();

    protected override void OnEnabled()
    {
        MeasureView();
        BuildPool();
    }

    protected override void OnLateFrame() => Layout(force: false);

    void HidePrefab()
    {
        if (m_hidePrefab && m_perfab.IsAlive() && m_perfab.ActiveSelf) m_perfab.SetActive(false);
    }

    /// <summary>True when the view has another size than before.</summary>
    bool MeasureView()
    {
        if (!m_scroll.IsAlive()) return false;
        var size = m_scroll.panel.GetShownSize();
        if (Vector2.Distance(size, m_panelSize) <= LeastMove) return false;
        m_panelSize = size;
        rows = m_onePageItemCnt.X >= 1f ? (int)m_onePageItemCnt.X : Fitting(size.Y, m_cellSize.Y, isVertical);
        columns = m_onePageItemCnt.Y >= 1f ? (int)m_onePageItemCnt.Y : Fitting(size.X, m_cellSize.X, m_scroll.movement == ScrollArea.Movement.Horizontal);
        return true;

        // along the scrolling a cell that shows in part needs its place, across it only whole ones have one
        int Fitting(float room, float cell, bool along)
        {
            var share = MathF.Round(room) / MathF.Max(1f, MathF.Round(cell));
            return Math.Max(1, (int)(along ? MathF.Ceiling(share) : MathF.Floor(share))) + (along ? m_ExtraCnt : 0);
        }
    }

    void BuildPool()
    {
        if (!m_perfab.IsAlive() || !m_scroll.IsAlive()) return;
        while (m_objPool.Count + m_objShowingDict.Count < rows * columns) m_objPool.Push(MakeCell());
    }

    GameObject MakeCell()
    {
        var cell = GameObject.Copy(m_perfab!, m_scroll!.Transform);
        cell.SetActive(false);
        var drag = cell.GetOrAdd<ScrollHandle>();
        drag.scrollArea ??= m_scroll;
        return cell;
    }

    void Layout(bool force)
    {
        if (!Object.ActiveInHierarchy || !m_scroll.IsAlive() || m_cellSize.X <= 0f || m_cellSize.Y <= 0f) return;
        force = force || MeasureView();
        var at = m_scroll.Transform.LocalPosition;
        if (!force && Vector3.Distance(at, m_cachePos) < LeastMove) return;
        m_cachePos = at;

        var vertical = isVertical;
        int across = vertical ? columns : rows, along = vertical ? rows : columns;
        var scrolled = vertical ? MathF.Max(at.Y, 0f) / m_cellSize.Y : MathF.Abs(MathF.Min(at.X, 0f)) / m_cellSize.X;
        var start = (int)MathF.Floor(scrolled) * across;
        var end = Math.Min((int)MathF.Ceiling(scrolled) * across + (along + m_ExtraCnt) * across - 1, DataListCount - 1);
        m_scroll.lockedIfFits = start == 0;
        m_scroll.extent = Extent(across, vertical);
        if (!force && start == m_curShowingCellStartIdx && end == m_curShowingCellEndIdx) return;

        m_scroll.bringsBack = end + 1 >= DataListCount || start < 2;
        ReturnCellsOutside(start, end);
        for (var index = start; index <= end; index++) Show(index, across, vertical);
        (m_curShowingCellStartIdx, m_curShowingCellEndIdx) = (start, end);

        if (!force || !m_initEffectBase.IsAlive()) return;
        var cells = new List<GameObject>();
        for (var index = start; index <= end; index++) cells.Add(m_objShowingDict[index]);
        m_initEffectBase.DoInitEffect(m_scroll, cells);
    }

    /// <summary>The room of all rows, also of those that don't exist now.</summary>
    Bounds Extent(int across, bool vertical)
    {
        var lines = (DataListCount + across - 1) / across;
        var size = vertical ? new Vector2(across, lines) * m_cellSize : new Vector2(lines, across) * m_cellSize;
        var center = vertical
            ? new Vector2(m_offset.X, m_offset.Y + (m_cellSize.Y - size.Y) / 2f)
            : new Vector2(m_offset.X + (size.X - m_cellSize.X) / 2f, m_offset.Y);
        return new(new(center, 0f), new(size * 0.5f, 0f));
    }

    void ReturnCellsOutside(int start, int end)
    {
        tmpDeletedItems.Clear();
        foreach (var index in m_objShowingDict.Keys)
            if (index < start || index > end) tmpDeletedItems.Add(index);
        foreach (var index in tmpDeletedItems)
        {
            m_objShowingDict.Remove(index, out var cell);
            shownIndices.Remove(cell!);
            cell!.SetActive(false);
            m_objPool.Push(cell);
        }
    }

    void Show(int index, int across, bool vertical)
    {
        if (!m_objShowingDict.TryGetValue(index, out var cell))
        {
            cell = m_objPool.TryPop(out var idle) ? idle : MakeCell();
            m_objShowingDict[index] = cell;
            shownIndices[cell] = index;
        }
        cell.SetActive(true);
        // a row that fails must not take the others along
        try { m_fillItemAction?.Invoke(cell, index); }
        catch (Exception exception) { Log.Exception(exception); }
        int line = index / across, place = index % across;
        cell.Transform.LocalPosition = vertical
            ? new(m_offset.X + m_cellSize.X * place - (across - 1) * m_cellSize.X / 2f, m_offset.Y - m_cellSize.Y * line, 0f)
            : new(m_offset.X + m_cellSize.X * line, m_offset.Y - m_cellSize.Y * place + (across - 1) * m_cellSize.Y / 2f, 0f);
    }
}
