using Trelm.Content;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Keeps the windows of the user interface: opens them by id, closes them at once or after a while, and spaces what they draw.</summary>
public sealed partial class UiModuleMgr
{
    const string TemplateFolder = "Prefabs/UI/";

    /// <summary>Between two panels of one window.</summary>
    const int DepthStep = 5;

    /// <summary>Shorter delays close at once.</summary>
    const float LeastDelay = 0.001f;

    readonly Dictionary<int, string> _windowNames = [];
    readonly OrderedDictionary<int, UIBase> _windows = [];
    readonly List<DelayCloseData> m_DelayCloseWindowList = [];
    readonly List<WidgetPanel> m_UIPanels = new(8);

    static UiModuleMgr? instance;

    static UiModuleMgr() => App.RunEnded += static () => instance = null;

    public static UiModuleMgr Instance => instance ??= new();

    /// <summary>Where windows hang when no other parent is given.</summary>
    public Transform? UiRootTrans
    {
        get => field == null ? field = GetMainLoop()?.Transform.Find("UI Root") : field;
    }

    static Component? GetMainLoop() => MainLoop.Instance is { } mainLoop ? mainLoop : MainLoopDebugEnvironment.Instance;
    static string GetUiPath(string name) => TemplateFolder + name;

    public static bool IsPanelIdValid(int panelId) => panelId > 0;

    public void AddPanelName(int panelId, string name) => _windowNames[panelId] = name;
    public void RemovePanelName(int panelId) => _windowNames.Remove(panelId);
    public void ClearPanelNames() => _windowNames.Clear();

    public UIBase? GetUi(int panelId) => _windows.GetValueOrDefault(panelId);
    public bool IsLoad(int panelId) => _windows.ContainsKey(panelId);

    /// <summary>Loads the window where it is not, and shows it.</summary>
    /// <param name="baseDepth">The least depth of its panels; below 0 they keep theirs.</param>
    /// <param name="parent">The UI root where none is given.</param>
    public void OpenWindow(int panelId, int baseDepth, GameObject? parent)
    {
        var name = NameOf(panelId);
        for (var i = m_DelayCloseWindowList.Count - 1; i >= 0; i--)
            if (i < m_DelayCloseWindowList.Count && m_DelayCloseWindowList[i].panelId == panelId) CloseDelayed(i);
        if (FindLoaded(panelId) is { } window) Show(window, baseDepth);
        else if (ResourcesUtil.SpawnGameObj(AssetPath(name), null) is { } made) Init(made, panelId, name, baseDepth, parent);
        else ReportMissing(name);
    }

    /// <param name="onLoad">Gets the window, or null when it could not be loaded.</param>
    /// <inheritdoc cref="OpenWindow"/>
    public void OpenWindowAsync(int panelId, int baseDepth, Action<UIBase?>? onLoad, GameObject? parent)
    {
        var name = NameOf(panelId);
        var pending = m_DelayCloseWindowList.FindIndex(close => close.panelId == panelId);
        if (pending >= 0) CloseDelayed(pending);
        if (FindLoaded(panelId) is { } window)
        {
            Show(window, baseDepth);
            onLoad?.Invoke(window);
            return;
        }
        var path = AssetPath(name);
        ResourcesMgr.Instance.LoadAsync<GameObject>(path, OnLoaded);
        if (ResourcesMgr.Instance.GetAsset<GameObject>(path) is null && !ResourcesMgr.Instance.IsLoading(path)) OnLoaded(null);

        void OnLoaded(GameObject? template)
        {
            if (FindLoaded(panelId) is { } earlier)
            {
                DebugUtil.LogE($"[LoadWindow]多次重复LoadWindow: {name}");
                Show(earlier, baseDepth);
                onLoad?.Invoke(earlier);
            }
            else if (template != null && ResourcesUtil.SpawnGameObj(path, null) is { } made) onLoad?.Invoke(Init(made, panelId, name, baseDepth, parent));
            else
            {
                ReportMissing(name);
                onLoad?.Invoke(null);
            }
        }
    }

    /// <summary>Hides a window, now or after some seconds, and destroys it where that is asked for.</summary>
    public void CloseWindow(int panelId, bool isDestroy, float delay)
    {
        if (delay < LeastDelay)
        {
            DoCloseWindow(panelId, isDestroy, isDelay: false);
            return;
        }
        if (m_DelayCloseWindowList.Exists(close => close.panelId == panelId)) return;
        m_DelayCloseWindowList.Add(new(panelId, delay, isDestroy));
        GetUi(panelId)?.OnDelayClose();
    }

    /// <summary>The window stays known until its object is gone at the end of the frame.</summary>
    public void DestroyWindow(int panelId)
    {
        if (GetUi(panelId) is not { } window) return;
        window.isLeaving = true;
        ResourcesUtil.DespawnGameObj(window.Object, moveOutOfCamera: false, reparent: true);
    }

    /// <summary>The window's object is gone.</summary>
    public void OnDestroyWindow(int panelId)
    {
        if (_windows.Remove(panelId, out var window)) window.OnBeforeDestroy();
    }

    /// <summary>Forgets a window without touching it.</summary>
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

    /// <summary>Gives the panels of an object depths from the base on, in the order that they have.</summary>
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

    /// <summary>Once a frame: closes the windows whose time has come.</summary>
    public void Update()
    {
        for (var i = m_DelayCloseWindowList.Count - 1; i >= 0; i--)
        {
            // a closed window's script may have dropped others
            if (i >= m_DelayCloseWindowList.Count) continue;
            var close = m_DelayCloseWindowList[i];
            close.leftTime -= Clock.Delta;
            if (close.leftTime <= 0f) CloseDelayed(i);
        }
    }

    static string AssetPath(string name) => AssetPathQuery.GetHotfixFileFullpath(GetUiPath(name)).ToLowerInvariant() + ".prefab";

    static void ReportMissing(string name) => DebugUtil.LogE($"[LoadUiAsset]加载资源失败: {GetUiPath(name)}");

    string NameOf(int panelId) =>
        _windowNames.GetValueOrDefault(panelId) ?? throw new KeyNotFoundException($"No window has the id {panelId}: its name was never added.");

    /// <summary>A window that was given back in this frame is let go at once, and the next opening loads it afresh.</summary>
    UIBase? FindLoaded(int panelId)
    {
        if (GetUi(panelId) is not { } window) return null;
        if (!window.isLeaving && window.IsAlive()) return window;
        OnDestroyWindow(panelId);
        return null;
    }

    UIBase Init(GameObject made, int panelId, string name, int baseDepth, GameObject? parent)
    {
        var window = made.Get<UIBase>() ?? made.Add<UILuaBase>();
        window.UITemplateName = name;
        window.PanelId = panelId;
        _windows[panelId] = window;
        if (parent == null) parent = UiRootTrans?.Object;
        if (parent is not null) GameTool.SetChild(made, parent);
        window.OnInit();
        Show(window, baseDepth);
        return window;
    }

    void Show(UIBase window, int baseDepth) => window.BeforeOpen(() =>
    {
        AdjustUIPanelDepth(window.Object, baseDepth);
        window.Object.SetActive(true);
        window.OnOpen();
    });

    void CloseDelayed(int index)
    {
        var close = m_DelayCloseWindowList[index];
        m_DelayCloseWindowList.RemoveAt(index);
        DoCloseWindow(close.panelId, close.isDestroy, isDelay: true);
    }

    void DoCloseWindow(int panelId, bool isDestroy, bool isDelay)
    {
        if (GetUi(panelId) is not { } window || !window.IsAlive()) return;
        window.Object.SetActive(false);
        window.OnClose(isDelay, isDestroy);
        if (isDestroy) DestroyWindow(panelId);
    }
}
