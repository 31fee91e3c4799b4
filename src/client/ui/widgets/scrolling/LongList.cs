namespace Trelm.UI;

/// <summary>Shows a long list through the few cells that are in view, and has each filled by its owner when it comes up.</summary>
public abstract class LongList : Component
{
    const float LeastMove = 0.1f;

    // only used within one layout
    static readonly List<int> tmpDeletedItems = new(32);

    /// <summary>Its panel is the view, and its object the cells' parent.</summary>
    public ScrollArea? m_scroll;

    /// <summary>The template of the cells.</summary>
    public GameObject? m_perfab;

    readonly Stack<GameObject> m_objPool = new();
    readonly Dictionary<int, GameObject> m_objShowingDict = [];
    readonly Dictionary<GameObject, int> shownIndices = [];
    Action<GameObject, int>? m_fillItemAction;
    Vector2 m_panelSize;
    Vector3 m_cachePos;
    int m_curShowingCellStartIdx = int.MinValue, m_curShowingCellEndIdx = int.MinValue;

    /// <summary>The data or the view have changed: the next layout fills every cell. It may be long in coming, as nothing is laid out while hidden.</summary>
    bool isDue;

    [Exposed] public int StartIndex => m_curShowingCellStartIdx;
    [Exposed] public int EndIndex => m_curShowingCellEndIdx;

    /// <summary>Writing it changes the number alone: the cells follow with the next layout.</summary>
    [Exposed] public int DataListCount { get; set; }

    /// <summary>The data index that a cell shows; -1 when it shows none.</summary>
    [Exposed] public int GetIndex(GameObject cell) => shownIndices.GetValueOrDefault(cell, -1);

    /// <summary>The cell that shows the data index, or none.</summary>
    [Exposed] public GameObject? GetObjByIndex(int index) => m_objShowingDict.GetValueOrDefault(index);

    protected bool isVertical => m_scroll!.movement == ScrollArea.Movement.Vertical;
    protected virtual Transform cellParent => m_scroll!.Transform;

    /// <summary>Cells side by side in a line.</summary>
    protected virtual int across => 1;

    /// <summary>The view has another size, or was not known before.</summary>
    protected abstract void OnView(Vector2 size);

    /// <summary>The first and the last index in view while the scroll area stands at a place.</summary>
    protected abstract (int Start, int End) RangeAt(Vector3 scrolled);

    protected abstract Vector3 PlaceOf(int index);

    /// <summary>All cells in view have been filled, for other data or in another view.</summary>
    protected virtual void OnFilled() { }

    /// <summary>How much room a cell takes, for those that may differ.</summary>
    protected abstract Vector2 SizeOf(int index);

    protected override void OnCreated() => HidePrefab();
    protected override void OnEnabled()
    {
        isDue |= MeasureView();
        // its scroll area may ask before the next layout
        if (isDue && m_scroll.IsAlive()) m_scroll.extent = MeasureAll();
    }

    protected override void OnLateFrame() => Layout(force: false);

    protected virtual void HidePrefab()
    {
        if (m_perfab.IsAlive() && m_perfab.ActiveSelf) m_perfab.SetActive(false);
    }

    /// <summary>Takes other data and has all cells in view filled.</summary>
    protected void Fill(int count, Action<GameObject, int>? fillItemAction)
    {
        HidePrefab();
        m_fillItemAction = fillItemAction;
        DataListCount = count;
        Layout(force: true);
    }

    /// <summary>Hands the cells in view to the entrance effect, if there is one.</summary>
    protected void Enter(KivuDynamicScrollInitEffectBase? effect, int end)
    {
        if (!effect.IsAlive() || !m_scroll.IsAlive()) return;
        var cells = new List<GameObject>();
        for (var index = Math.Max(0, StartIndex); index <= end; index++)
            if (GetObjByIndex(index) is { } cell) cells.Add(cell);
        effect.DoInitEffect(m_scroll, cells);
    }

    /// <summary>Makes cells in advance, up to so many.</summary>
    protected void BuildPool(int count)
    {
        if (!m_perfab.IsAlive() || !m_scroll.IsAlive()) return;
        while (m_objPool.Count + m_objShowingDict.Count < count) m_objPool.Push(MakeCell());
    }

    protected void Layout(bool force)
    {
        isDue |= force;
        if (!Object.ActiveInHierarchy || !m_scroll.IsAlive()) return;
        isDue |= MeasureView();
        if (!isDue && Vector3.Distance(m_scroll.Transform.LocalPosition, m_cachePos) < LeastMove) return;
        m_scroll.extent = MeasureAll();
        if (isDue && DataListCount > 0) m_scroll.CloseGap();
        m_cachePos = m_scroll.Transform.LocalPosition;

        var (start, end) = RangeAt(m_cachePos);
        if (!isDue && start == m_curShowingCellStartIdx && end == m_curShowingCellEndIdx) return;
        var fillsAll = isDue;
        (m_curShowingCellStartIdx, m_curShowingCellEndIdx, isDue) = (start, end, false);
        m_scroll.lockedIfFits = start == 0;
        m_scroll.bringsBack = end + 1 >= DataListCount || start < 2;
        ReturnCellsOutside(start, end);
        for (var index = start; index <= end; index++) Show(index);
        if (fillsAll) OnFilled();
    }

    /// <summary>All that the scroll area holds, also what doesn't exist now.</summary>
    protected virtual Bounds MeasureAll() => MeasureCells();

    /// <summary>The room of all cells in the space of their parent.</summary>
    protected Bounds MeasureCells()
    {
        if (DataListCount == 0) return default;
        var pivot = m_perfab.IsAlive() && m_perfab.Get<Widget>() is { } widget ? widget.pivotOffset : new(0.5f);
        var all = RoomOf(0);
        all.Encapsulate(RoomOf(Math.Min(across, DataListCount) - 1));
        all.Encapsulate(RoomOf(DataListCount - 1));
        return all;

        Bounds RoomOf(int index)
        {
            var (place, size) = (PlaceOf(index), SizeOf(index));
            return new(place + new Vector3((new Vector2(0.5f) - pivot) * size, 0f), new(size * 0.5f, 0f));
        }
    }

    /// <summary>True when the view has another size than before.</summary>
    bool MeasureView()
    {
        if (!m_scroll.IsAlive()) return false;
        var size = m_scroll.panel.GetShownSize();
        if (Vector2.Distance(size, m_panelSize) <= LeastMove) return false;
        m_panelSize = size;
        OnView(size);
        return true;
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

    void Show(int index)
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
        cell.Transform.LocalPosition = PlaceOf(index);
    }

    GameObject MakeCell()
    {
        var cell = GameObject.Copy(m_perfab!, cellParent);
        cell.SetActive(false);
        cell.GetOrAdd<ScrollHandle>().scrollArea ??= m_scroll;
        return cell;
    }
}
