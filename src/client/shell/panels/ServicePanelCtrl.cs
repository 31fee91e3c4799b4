namespace Trelm.Shell;

/// <summary>The button that leads to the customer service.</summary>
public sealed class ServicePanelCtrl : Component
{
    public void SetActive(bool isShow) => Object.SetActive(isShow);
}
