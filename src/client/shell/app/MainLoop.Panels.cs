using Trelm.Content;

namespace Trelm.Shell;

public sealed partial class MainLoop
{
    const string PanelFolder = "assets/trelm/hotfixresources/prefabs/ui/defaultui/";

    /// <summary>The panel of the content update. Like the other launch panels, it is null while not shown.</summary>
    public PreloadPanelCtrl? m_PreloadPanel { get; private set; }
    public LoadingPanelCtrl? m_LoadingPanel { get; private set; }
    public ServicePanelCtrl? m_ServicePanel { get; private set; }

    public void CreatePreloadUI()
    {
        const string path = PanelFolder + "preloadpanel.prefab";
        // A patch makes the content system drop all loaded assets while this panel is visible, so exclude its template.
        // Do this on every call, because each reset clears the list of exclusions.
        ResourcesMgr.Instance.AddSoftResetExclude(path);
        if (!m_PreloadPanel.IsAlive()) m_PreloadPanel = Spawn<PreloadPanelCtrl>(path);
    }

    public void CreateServiceUI()
    {
        if (!m_ServicePanel.IsAlive()) m_ServicePanel = Spawn<ServicePanelCtrl>(PanelFolder + "uiservice.prefab");
    }

    public void CreateLoadingUI()
    {
        if (!m_LoadingPanel.IsAlive()) m_LoadingPanel = Spawn<LoadingPanelCtrl>(PanelFolder + "luainitionloadingpanel.prefab");
    }

    public void DestroyPreloadUI() => m_PreloadPanel = Despawn(m_PreloadPanel);
    public void DestroyServiceUI() => m_ServicePanel = Despawn(m_ServicePanel);
    public void DestroyLoadingUI() => m_LoadingPanel = Despawn(m_LoadingPanel);

    public void OpenLoadingPanel(string? title)
    {
        CreateLoadingUI();
        if (!m_LoadingPanel.IsAlive()) return;
        m_LoadingPanel.SetActive(true);
        m_LoadingPanel.SetLoadingTitle(title);
    }

    public void CloseLoadingPanel() => DestroyLoadingUI();

    [Exposed]
    public void SetLoadingPanelProcessVal(float value)
    {
        if (m_LoadingPanel.IsAlive()) m_LoadingPanel.SetProcessVal(value);
    }

    [Exposed]
    public void SetLoadingPanelTargetVal(float value)
    {
        if (m_LoadingPanel.IsAlive()) m_LoadingPanel.SetTargetProcessVal(value);
    }

    public void SetServicePanelActive(bool isActive)
    {
        if (!isActive)
        {
            DestroyServiceUI();
            return;
        }
        CreateServiceUI();
        if (m_ServicePanel.IsAlive()) m_ServicePanel.SetActive(true);
    }

    static T? Spawn<T>(string path) where T : Component => ResourcesUtil.SpawnGameObj(path, UiModuleMgr.Instance.UiRootTrans)?.Get<T>();

    static T? Despawn<T>(T? panel) where T : Component
    {
        if (panel.IsAlive()) ResourcesUtil.DespawnGameObj(panel.Object, moveOutOfCamera: false, reparent: true);
        return null;
    }
}
