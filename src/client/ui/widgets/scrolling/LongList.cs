namespace Trelm.UI;

/// <summary>
/// Base class of long lists. Only the items in view have a cell, which is a copy of a template, and the cells are reused while scrolling. A
/// callback fills a cell with the item that it shows.
/// </summary>
public abstract class LongList : Component
{
    /// <summary>Changes of the view's size or position that are smaller than this are ignored, in UI units.</summary>
    const float MinChange = 0.1f;

    /// <summary>Indices of the items that lose their cell. It is only used during a layout, so all lists can share it.</summary>
    static readonly List<int> tmpDeletedItems = new(32);

    /// <summary>
    /// The scroll area around the list. Its panel is the view, and its object is the parent of the cells unless a derived class has
    /// another.
    /// </summary>
    public ScrollArea? m_scroll;

    /// <summary>The template from which the cells are copied.</summary>
    public GameObject? m_perfab;

    /// <summary>The unused cells.</summary>
    readonly Stack<GameObject> m_objPool = new();

    /// <summary>The cell of each item in view, by the index of the item.</summary>
    readonly Dictionary<int, GameObject> m_objShowingDict = [];

    /// <summary>The index of the item that each cell shows.</summary>
    readonly Dictionary<GameObject, int> shownIndices = [];
    Action<GameObject, int>? m_fillItemAction;

    /// <summary>Size of the view at the last layout.</summary>
    Vector2 m_panelSize;

    /// <summary>Position of the scroll area at the last layout.</summary>
    Vector3 m_cachePos;

    /// <summary>Indices of the first and the last item that have a cell, or int.MinValue before the first layout.</summary>
    int m_curShowingCellStartIdx = int.MinValue, m_curShowingCellEndIdx = int.MinValue;

    /// <summary>
    /// True when the data or the size of the view has changed. The next layout then fills all cells in view, even if they still show the
    /// same items. This can stay true for a long time, because inactive lists are not laid out.
    /// </summary>
    bool needsLayout;

    /// <summary>Index of the first item that has a cell.</summary>
    [Exposed] public int StartIndex => m_curShowingCellStartIdx;

    /// <summary>Index of the last item that has a cell.</summary>
    [Exposed] public int EndIndex => m_curShowingCellEndIdx;

    /// <summary>Number of items in the list. Setting it does not change the cells before the next layout.</summary>
    [Exposed] public int DataListCount { get; set; }

    /// <summary>Returns the index of the item that a cell shows, or -1 when the cell shows none.</summary>
    [Exposed] public int GetIndex(GameObject cell) => shownIndices.GetValueOrDefault(cell, -1);

    /// <summary>Returns the cell that shows an item, or null when the item has no cell.</summary>
    [Exposed] public GameObject? GetObjByIndex(int index) => m_objShowingDict.GetValueOrDefault(index);

    protected bool isVertical => m_scroll!.movement == ScrollArea.Movement.Vertical;

    /// <summary>The parent of the cells.</summary>
    protected virtual Transform cellParent => m_scroll!.Transform;

    /// <summary>Number of cells in a line. Lines are rows when the list scrolls vertically, else columns.</summary>
    protected virtual int cellsPerLine => 1;

    /// <summary>Called when the size of the view has changed, and before the first layout.</summary>
    protected abstract void OnViewResized(Vector2 size);

    /// <summary>
    /// Returns the indices of the first and the last item that need a cell at a position of the scroll area. Scrolling forward moves the
    /// area up (positive y), or to the left (negative x) in a horizontal list.
    /// </summary>
    protected abstract (int Start, int End) FindItemsInView(Vector3 scrolled);

    /// <summary>Returns the position of an item's cell in the space of its parent.</summary>
    protected abstract Vector3 PositionOf(int index);

    /// <summary>Called when all cells in view have been filled because the data or the size of the view had changed.</summary>
    protected virtual void OnFilled() { }

    /// <summary>Returns the size of an item's cell.</summary>
    protected abstract Vector2 SizeOf(int index);

    protected override void OnCreated() => HidePrefab();

    protected override void OnEnabled()
    {
        needsLayout |= UpdateViewSize();
        // The scroll area can need the size of its content before the next layout, so measure the list now.
        if (needsLayout && m_scroll.IsAlive()) m_scroll.extent = MeasureAll();
    }

    protected override void OnLateFrame() => Layout(force: false);

    /// <summary>Hides the template, which can be an object in the list.</summary>
    protected virtual void HidePrefab()
    {
        if (m_perfab.IsAlive() && m_perfab.ActiveSelf) m_perfab.SetActive(false);
    }

    /// <summary>Sets the number of items and the callback that fills a cell, then fills all cells in view.</summary>
    protected void Fill(int count, Action<GameObject, int>? fillItemAction)
    {
        HidePrefab();
        m_fillItemAction = fillItemAction;
        DataListCount = count;
        Layout(force: true);
    }

    /// <summary>
    /// Starts an entrance effect, if there is one, for the cells of all items from the first one in view up to the index
    /// <paramref name="end"/>.
    /// </summary>
    protected void StartEntrance(KivuDynamicScrollInitEffectBase? effect, int end)
    {
        if (!effect.IsAlive() || !m_scroll.IsAlive()) return;
        var cells = new List<GameObject>();
        for (var index = Math.Max(0, StartIndex); index <= end; index++)
            if (GetObjByIndex(index) is { } cell) cells.Add(cell);
        effect.DoInitEffect(m_scroll, cells);
    }

    /// <summary>Creates unused cells until the list has this many cells in total.</summary>
    protected void BuildPool(int count)
    {
        if (!m_perfab.IsAlive() || !m_scroll.IsAlive()) return;
        while (m_objPool.Count + m_objShowingDict.Count < count) m_objPool.Push(CreateCell());
    }

    /// <summary>
    /// Shows the items in view. Without force, this does nothing while neither the data nor the size or the position of the view has
    /// changed.
    /// </summary>
    protected void Layout(bool force)
    {
        needsLayout |= force;
        if (!Object.ActiveInHierarchy || !m_scroll.IsAlive()) return;
        needsLayout |= UpdateViewSize();
        var isAtSamePosition = Vector3.Distance(m_scroll.Transform.LocalPosition, m_cachePos) < MinChange;
        if (!needsLayout && isAtSamePosition) return;
        m_scroll.extent = MeasureAll();
        if (needsLayout && DataListCount > 0) m_scroll.CloseGapAtEnd();
        m_cachePos = m_scroll.Transform.LocalPosition;

        var (start, end) = FindItemsInView(m_cachePos);
        var showsSameItems = start == m_curShowingCellStartIdx && end == m_curShowingCellEndIdx;
        if (!needsLayout && showsSameItems) return;
        var hasDataOrSizeChanged = needsLayout;
        needsLayout = false;
        m_curShowingCellStartIdx = start;
        m_curShowingCellEndIdx = end;
        // A list that fits into the view cannot be scrolled. But if its first item is outside the view, the player has to be able to scroll
        // back to it.
        m_scroll.locksWhileContentFits = start == 0;
        // The list can only be moved beyond its end or its beginning while the view is near it, so only then does it have to come back.
        var isNearEnd = end + 1 >= DataListCount;
        var isNearBeginning = start <= 1;
        m_scroll.correctsOvershoot = isNearEnd || isNearBeginning;
        ReleaseCellsOutside(start, end);
        for (var index = start; index <= end; index++) ShowItem(index);
        if (hasDataOrSizeChanged) OnFilled();
    }

    /// <summary>Returns the area of everything in the scroll area, including items that have no cell now.</summary>
    protected virtual Bounds MeasureAll() => MeasureCells();

    /// <summary>Returns the area of all items in the space of the cells' parent.</summary>
    protected Bounds MeasureCells()
    {
        if (DataListCount == 0) return default;
        var pivot = m_perfab.IsAlive() && m_perfab.Get<Widget>() is { } widget ? widget.pivotOffset : new(0.5f);
        // The first item, the last one in the first line and the last one of all together reach all edges of the list.
        var area = AreaOf(0);
        area.Encapsulate(AreaOf(Math.Min(cellsPerLine, DataListCount) - 1));
        area.Encapsulate(AreaOf(DataListCount - 1));
        return area;

        Bounds AreaOf(int index)
        {
            var size = SizeOf(index);
            // The position is that of the cell's pivot.
            var center = PositionOf(index) + new Vector3((new Vector2(0.5f) - pivot) * size, 0f);
            return new(center, Extents: new(size * 0.5f, 0f));
        }
    }

    /// <summary>Measures the view. Returns true when its size has changed.</summary>
    bool UpdateViewSize()
    {
        if (!m_scroll.IsAlive()) return false;
        var size = m_scroll.panel.GetShownSize();
        if (Vector2.Distance(size, m_panelSize) <= MinChange) return false;
        m_panelSize = size;
        OnViewResized(size);
        return true;
    }

    /// <summary>Hides the cells of all items outside a range, and returns them to the pool.</summary>
    void ReleaseCellsOutside(int start, int end)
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

    /// <summary>Fills the cell of an item and moves it to its position. If the item has no cell yet, an unused one is taken.</summary>
    void ShowItem(int index)
    {
        if (!m_objShowingDict.TryGetValue(index, out var cell))
        {
            cell = m_objPool.TryPop(out var unusedCell) ? unusedCell : CreateCell();
            m_objShowingDict[index] = cell;
            shownIndices[cell] = index;
        }
        cell.SetActive(true);
        // Log exceptions of the callback here, so that one faulty item does not keep the others from being shown.
        try { m_fillItemAction?.Invoke(cell, index); }
        catch (Exception exception) { Log.Exception(exception); }
        cell.Transform.LocalPosition = PositionOf(index);
    }

    /// <summary>Copies the template. The new cell is inactive until it shows an item.</summary>
    GameObject CreateCell()
    {
        var cell = GameObject.Copy(m_perfab!, cellParent);
        cell.SetActive(false);
        // The handle lets the player scroll the list by dragging the cell.
        cell.GetOrAdd<ScrollHandle>().scrollArea ??= m_scroll;
        return cell;
    }
}
