namespace Trelm.UI;

/// <summary>Shows an object, a glow for example, while a button is pressed.</summary>
public sealed class UIBtnPressObjActiveCtrl : PressResponse
{
    public GameObject? targetGo;
    public bool isTargetActive;

    protected override void OnStarted()
    {
        base.OnStarted();
        Show(false);
    }

    protected override void OnPressed(GameObject target, bool pressed)
    {
        if (pressed != isTargetActive) Show(pressed);
    }

    void Show(bool active)
    {
        isTargetActive = active;
        if (targetGo.IsAlive()) targetGo.SetActive(active);
    }
}
