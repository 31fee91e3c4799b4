namespace Trelm.UI;

/// <summary>What else happens when a toggle changes: tweens, objects and clips go along, and a method may be called.</summary>
public sealed class UIToggleEffect : Component
{
    public UIToggle? m_Toggle;
    public List<UITweener> m_TargetTweener = [];
    public List<GameObject> m_TargetActive = [], m_TargetUnActive = [];
    public Component? m_NotifyTarget;
    public string m_TglOnMethod = "", m_TglOffMethod = "";
    public List<string> m_TglOnParam = [], m_TglOffParam = [];

    /// <summary>Called by the toggle's change list, as set in the template.</summary>
    public void OnValueChange()
    {
        if (!m_Toggle.IsAlive()) return;
        var on = m_Toggle.value;
        foreach (var tweener in m_TargetTweener) tweener.Play(on);
        foreach (var target in m_TargetActive) target.SetActive(on);
        foreach (var target in m_TargetUnActive) target.SetActive(!on);
        var (method, arguments) = on ? (m_TglOnMethod, m_TglOnParam) : (m_TglOffMethod, m_TglOffParam);
        if (m_NotifyTarget.IsAlive() && method.Length > 0) MethodCalls.Call(m_NotifyTarget, method, arguments);
    }
}
