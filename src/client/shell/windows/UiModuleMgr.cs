using Trelm.Content;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Opens and closes the windows of the user interface by their ids, and sets the drawing order of their panels.</summary>
public sealed partial class UiModuleMgr
{
    const string TemplateFolder = "Prefabs/UI/";

    /// <summary>Difference in depth between two panels of the same window.</summary>
    const int DepthStep = 5;

    /// <summary>Delays shorter than this many seconds close the window immediately.</summary>
    const float LeastDelay = 0.001f;

    /// <summary>Names of the templates of all known windows, by window id.</summary>
    readonly Dictionary<int, string> _windowNames = [];

    /// <summary>The windows that exist, visible or not, by window id.</summary>
    readonly OrderedDictionary<int, UIBase> _windows = [];

    readonly List<DelayCloseData> m_DelayCloseWindowList = [];

    /// <summary>List that <see cref="AdjustUIPanelDepth"/> uses again in every call. Empty between the calls.</summary>
    readonly List<WidgetPanel> m_UIPanels = new(8);

    static UiModuleMgr? instance;

    static UiModuleMgr() => App.RunEnded += static () => instance = null;

    public static UiModuleMgr Instance => instance ??= new();

    /// <summary>Parent of all windows that are opened without another parent.</summary>
    public Transform? UiRootTrans
    {
        get
        {
            if (field == null) field = GetMainLoop()?.Transform.Find("UI Root");
            return field;
        }
    }

    static Component? GetMainLoop() => MainLoop.Instance is { } mainLoop ? mainLoop : MainLoopDebugEnvironment.Instance;
    static string GetUiPath(string name) => TemplateFolder + name;

    public static bool IsPanelIdValid(int panelId) => panelId > 0;

    /// <summary>Sets which template a window is created from.</summary>
    public void AddPanelName(int panelId, string name) => _windowNames[panelId] = name;
    public void RemovePanelName(int panelId) => _windowNames.Remove(panelId);
    public void ClearPanelNames() => _windowNames.Clear();

    public UIBase? GetUi(int panelId) => _windows.GetValueOrDefault(panelId);
    public bool IsLoad(int panelId) => _windows.ContainsKey(panelId);

    /// <summary>Shows a window, and loads it first if necessary.</summary>
    /// <param name="baseDepth">Depth of the window's rearmost panel. A negative value leaves the depths of its panels as they are.</param>
    /// <param name="parent">Parent of the window, or null for the UI root.</param>
    public void OpenWindow(int panelId, int baseDepth, GameObject? parent)
    {
        var name = NameOf(panelId);
        // If the window still waits for a delayed close, close it now, so that its script gets OnClose before the next OnOpen.
        FinishDelayedClose(panelId);
        if (FindLoaded(panelId) is { } window) Show(window, baseDepth);
        else if (ResourcesUtil.SpawnGameObj(AssetPath(name), null) is { } created) SetUp(created, panelId, name, baseDepth, parent);
        else ReportMissing(name);
    }

    /// <summary>Shows a window. If it is not loaded yet, loads it in the background first.</summary>
    /// <param name="onLoad">Called with the window, or with null when loading failed.</param>
    /// <inheritdoc cref="OpenWindow"/>
    public void OpenWindowAsync(int panelId, int baseDepth, Action<UIBase?>? onLoad, GameObject? parent)
    {
        var name = NameOf(panelId);
        // If the window still waits for a delayed close, close it now, so that its script gets OnClose before the next OnOpen.
        FinishDelayedClose(panelId);
        if (FindLoaded(panelId) is { } window)
        {
            Show(window, baseDepth);
            onLoad?.Invoke(window);
            return;
        }
        var path = AssetPath(name);
        ResourcesMgr.Instance.LoadAsync<GameObject>(path, OnLoaded);
        // LoadAsync() calls OnLoaded() when loading has ended, even if it failed. But it never does so if loading could not even start, for
        // example because no bundle contains the template. So report this failure here.
        var couldNotStart = ResourcesMgr.Instance.GetAsset<GameObject>(path) is null && !ResourcesMgr.Instance.IsLoading(path);
        if (couldNotStart) OnLoaded(null);

        // Creates the window from its template, which is null when loading has failed.
        void OnLoaded(GameObject? template)
        {
            // Another call has created the window while this one was loading. Show that window instead of creating a second one.
            if (FindLoaded(panelId) is { } earlier)
            {
                // "The window was loaded several times."
                DebugUtil.LogE($"[LoadWindow]多次重复LoadWindow: {name}");
                Show(earlier, baseDepth);
                onLoad?.Invoke(earlier);
            }
            else if (template != null && ResourcesUtil.SpawnGameObj(path, null) is { } created)
            {
                var opened = SetUp(created, panelId, name, baseDepth, parent);
                onLoad?.Invoke(opened);
            }
            else
            {
                ReportMissing(name);
                onLoad?.Invoke(null);
            }
        }
    }

    /// <summary>Hides a window and optionally destroys it, immediately or after a delay in seconds.</summary>
    public void CloseWindow(int panelId, bool isDestroy, float delay)
    {
        if (delay < LeastDelay)
        {
            DoCloseWindow(panelId, isDestroy, isDelay: false);
            return;
        }
        // The window is waiting for an earlier delayed close, which stays valid.
        if (m_DelayCloseWindowList.Exists(close => close.panelId == panelId)) return;
        m_DelayCloseWindowList.Add(new(panelId, delay, isDestroy));
        GetUi(panelId)?.OnDelayClose();
    }

    /// <summary>Releases a window. It stays registered until its object is destroyed at the end of the frame.</summary>
    public void DestroyWindow(int panelId)
    {
        if (GetUi(panelId) is not { } window) return;
        window.isLeaving = true;
        ResourcesUtil.DespawnGameObj(window.Object, moveOutOfCamera: false, reparent: true);
    }

    /// <summary>Called when a window's object has been destroyed: removes the window from the registered ones.</summary>
    public void OnDestroyWindow(int panelId)
    {
        if (_windows.Remove(panelId, out var window)) window.OnBeforeDestroy();
    }

    /// <summary>Removes a window from the registered ones, but leaves its object as it is.</summary>
    public void RemoveLoadPanel(int panelId) => _windows.Remove(panelId);

    public void ClearLoadPanels() => _windows.Clear();
    public void ClearDelayClosePanels() => m_DelayCloseWindowList.Clear();

    public void OnRestartGame()
    {
        foreach (var panelId in _windows.Keys.ToArray())
            if (GetUi(panelId) is { } window && window.IsAlive()) window.OnRestartGame();
    }

    public void DestroyAllWindows()
    {
        foreach (var panelId in _windows.Keys.ToArray()) DestroyWindow(panelId);
        ClearPanelNames();
    }

    /// <summary>
    /// Renumbers the depths of all panels of an object, starting at the base depth and keeping their order. A negative base depth leaves
    /// them as they are.
    /// </summary>
    public void AdjustUIPanelDepth(GameObject? panelObj, int baseDepth)
    {
        if (baseDepth < 0 || panelObj == null) return;
        m_UIPanels.Clear();
        panelObj!.GetAllBelow(m_UIPanels, includeInactive: true);
        foreach (var panel in m_UIPanels.OrderBy(static panel => panel.depth))
        {
            panel.depth = baseDepth;
            baseDepth += DepthStep;
        }
        m_UIPanels.Clear();
    }

    /// <summary>Called once per frame: closes the windows whose delay has passed.</summary>
    public void Update()
    {
        for (var i = m_DelayCloseWindowList.Count - 1; i >= 0; i--)
        {
            // Closing a window runs its script, which may have removed other entries from the list.
            if (i >= m_DelayCloseWindowList.Count) continue;
            var close = m_DelayCloseWindowList[i];
            close.leftTime -= Clock.Delta;
            if (close.leftTime <= 0f) CloseDelayed(i);
        }
    }

    static string AssetPath(string name) => AssetPathQuery.GetHotfixFileFullpath(GetUiPath(name)).ToLowerInvariant() + ".prefab";

    /// <summary>Logs that the template of a window could not be loaded.</summary>
    static void ReportMissing(string name) => DebugUtil.LogE($"[LoadUiAsset]加载资源失败: {GetUiPath(name)}");

    string NameOf(int panelId) => _windowNames.GetValueOrDefault(panelId)
        ?? throw new KeyNotFoundException($"No window has the id {panelId}. Add its name with AddPanelName before opening it.");

    /// <summary>
    /// Returns the registered window with this id, or null. A window that was released in this frame is removed and counts as not loaded,
    /// so that opening it again creates a new one.
    /// </summary>
    UIBase? FindLoaded(int panelId)
    {
        if (GetUi(panelId) is not { } window) return null;
        if (!window.isLeaving && window.IsAlive()) return window;
        OnDestroyWindow(panelId);
        return null;
    }

    /// <summary>Registers a new window under its id, attaches it to its parent and shows it.</summary>
    UIBase SetUp(GameObject windowObject, int panelId, string name, int baseDepth, GameObject? parent)
    {
        // A template without a window component gets one that passes all events to a script.
        var window = windowObject.Get<UIBase>() ?? windowObject.Add<UILuaBase>();
        window.UITemplateName = name;
        window.PanelId = panelId;
        _windows[panelId] = window;
        if (parent == null) parent = UiRootTrans?.Object;
        if (parent is not null) GameTool.SetChild(windowObject, parent);
        window.OnInit();
        Show(window, baseDepth);
        return window;
    }

    /// <summary>Lets the window prepare itself, and then sets the depths of its panels and shows it.</summary>
    void Show(UIBase window, int baseDepth) => window.BeforeOpen(() =>
    {
        AdjustUIPanelDepth(window.Object, baseDepth);
        window.Object.SetActive(true);
        window.OnOpen();
    });

    /// <summary>Closes a window at once if it is waiting for a delayed close. Otherwise does nothing.</summary>
    void FinishDelayedClose(int panelId)
    {
        var index = m_DelayCloseWindowList.FindIndex(close => close.panelId == panelId);
        if (index >= 0) CloseDelayed(index);
    }

    /// <summary>Closes the window of this entry in the list of delayed closes, and removes the entry.</summary>
    void CloseDelayed(int index)
    {
        var close = m_DelayCloseWindowList[index];
        m_DelayCloseWindowList.RemoveAt(index);
        DoCloseWindow(close.panelId, close.isDestroy, isDelay: true);
    }

    /// <summary>Hides a window, informs it, and optionally destroys it. Does nothing when the window does not exist.</summary>
    /// <param name="isDelay">Tells the window whether it was closed after a delay. The delay is already over.</param>
    void DoCloseWindow(int panelId, bool isDestroy, bool isDelay)
    {
        if (GetUi(panelId) is not { } window || !window.IsAlive()) return;
        window.Object.SetActive(false);
        window.OnClose(isDelay, isDestroy);
        if (isDestroy) DestroyWindow(panelId);
    }
}
