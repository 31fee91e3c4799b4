namespace Trelm.UI;

/// <summary>Shows an object, for example a glow, only while a button is pressed.</summary>
public sealed class UIBtnPressObjActiveCtrl : PressResponse
{
    /// <summary>The object to show.</summary>
    public GameObject? targetGo;

    /// <summary>True while the object is shown.</summary>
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
