using Trelm.Content;

namespace Trelm.Shell;

/// <summary>This part of the class shows and removes the launch panels, which are visible before any script runs.</summary>
public sealed partial class MainLoop
{
    const string PanelFolder = "assets/trelm/hotfixresources/prefabs/ui/defaultui/";

    /// <summary>The panel that shows the progress of the content update, or null while it is not shown.</summary>
    public PreloadPanelCtrl? m_PreloadPanel { get; private set; }

    /// <summary>The loading screen that is shown while the scripts start, or null while it is not shown.</summary>
    public LoadingPanelCtrl? m_LoadingPanel { get; private set; }

    /// <summary>The button for the customer service, or null while it is not shown.</summary>
    public ServicePanelCtrl? m_ServicePanel { get; private set; }

    /// <summary>Shows the panel of the content update, unless it is shown already.</summary>
    public void CreatePreloadUI()
    {
        const string path = PanelFolder + "preloadpanel.prefab";
        // When a patch has been installed, SoftReset() drops all loaded assets except the excluded ones. This panel is visible then, so
        // exclude its template. Do this on every call, because each reset clears the list of exclusions.
        ResourcesMgr.Instance.AddSoftResetExclude(path);
        if (!m_PreloadPanel.IsAlive()) m_PreloadPanel = Spawn<PreloadPanelCtrl>(path);
    }

    /// <summary>Shows the button for the customer service, unless it is shown already.</summary>
    public void CreateServiceUI()
    {
        if (!m_ServicePanel.IsAlive()) m_ServicePanel = Spawn<ServicePanelCtrl>(PanelFolder + "uiservice.prefab");
    }

    /// <summary>Shows the loading screen, unless it is shown already.</summary>
    public void CreateLoadingUI()
    {
        if (!m_LoadingPanel.IsAlive()) m_LoadingPanel = Spawn<LoadingPanelCtrl>(PanelFolder + "luainitionloadingpanel.prefab");
    }

    public void DestroyPreloadUI() => m_PreloadPanel = Despawn(m_PreloadPanel);
    public void DestroyServiceUI() => m_ServicePanel = Despawn(m_ServicePanel);
    public void DestroyLoadingUI() => m_LoadingPanel = Despawn(m_LoadingPanel);

    /// <summary>Shows the loading screen with a title.</summary>
    public void OpenLoadingPanel(string? title)
    {
        CreateLoadingUI();
        if (!m_LoadingPanel.IsAlive()) return;
        m_LoadingPanel.SetActive(true);
        m_LoadingPanel.SetLoadingTitle(title);
    }

    public void CloseLoadingPanel() => DestroyLoadingUI();

    /// <summary>Moves the progress bar of the loading screen forward to a value from 0 to 1. A smaller value has no effect.</summary>
    [Exposed]
    public void SetLoadingPanelProcessVal(float value)
    {
        if (m_LoadingPanel.IsAlive()) m_LoadingPanel.SetProcessVal(value);
    }

    /// <summary>Lets the loading screen fill its bar step by step up to this progress. 1 stands for the full bar.</summary>
    [Exposed]
    public void SetLoadingPanelTargetVal(float value)
    {
        if (m_LoadingPanel.IsAlive()) m_LoadingPanel.SetTargetProcessVal(value);
    }

    /// <summary>Shows or removes the button for the customer service.</summary>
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

    /// <summary>Releases a panel if it is shown. Always returns null, so that the caller can clear the panel's property with it.</summary>
    static T? Despawn<T>(T? panel) where T : Component
    {
        if (panel.IsAlive()) ResourcesUtil.DespawnGameObj(panel.Object, moveOutOfCamera: false, reparent: true);
        return null;
    }
}
