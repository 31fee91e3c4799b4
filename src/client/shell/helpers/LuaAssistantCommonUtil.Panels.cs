namespace Trelm.Shell;

/// <summary>This part of the class opens and closes windows for the scripts.</summary>
public static partial class LuaAssistantCommonUtil
{
    public static void OpenPanel(int panelId, int baseDepth, GameObject? parent) =>
        UiModuleMgr.Instance.OpenWindow(panelId, baseDepth, parent);

    public static void ClosePanel(int panelId, bool isDestroy, float delay) => UiModuleMgr.Instance.CloseWindow(panelId, isDestroy, delay);
    public static void DestroyWindow(int panelId) => UiModuleMgr.Instance.DestroyWindow(panelId);
    public static void AddPanelName(int inPanelId, string inPanelName) => UiModuleMgr.Instance.AddPanelName(inPanelId, inPanelName);
    public static void RemovePanelName(int inPanelId) => UiModuleMgr.Instance.RemovePanelName(inPanelId);
    public static void ClearPanelNames() => UiModuleMgr.Instance.ClearPanelNames();
    public static void RemoveLoadPanel(int inPanelId) => UiModuleMgr.Instance.RemoveLoadPanel(inPanelId);
    public static void ClearLoadPanels() => UiModuleMgr.Instance.ClearLoadPanels();
    public static void ClearDelayClosePanels() => UiModuleMgr.Instance.ClearDelayClosePanels();
}
