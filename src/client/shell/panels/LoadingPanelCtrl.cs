namespace Trelm.Shell;

/// <summary>The loading screen while the scripts start.</summary>
public sealed class LoadingPanelCtrl : Component
{
    public void SetProcessVal(float value) { }
    public void SetTargetProcessVal(float value) { }
    public void SetLoadingTitle(string text) { }
    public void SetActive(bool isActive) => Object.SetActive(isActive);
    public void OnRestartGame() { }
}
