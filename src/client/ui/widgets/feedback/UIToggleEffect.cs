namespace Trelm.UI;

/// <summary>
/// Reacts to a toggle being switched on or off: plays tweens and animation clips, shows or hides objects, and can call a method.
/// </summary>
public sealed class UIToggleEffect : Component
{
    public ToggleButton? m_Toggle;
    public List<Tween> m_TargetTweener = [];
    public List<GameObject> m_TargetActive = [], m_TargetUnActive = [];
    public List<Animation> m_TargetAni = [];

    /// <summary>
    /// Playing speed of the clips when the toggle is switched on (X) and off (Y). A negative speed plays them backwards from their end.
    /// </summary>
    public Vector2 m_TglAniSpeed = new(1f, -1f);

    /// <summary>
    /// Names of the clips that are played when the toggle is switched on and off. An empty name selects the default clip.
    /// </summary>
    public string m_TglOnAniName = "", m_TglOffAniName = "";
    public Component? m_NotifyTarget;
    public string m_TglOnMethod = "", m_TglOffMethod = "";
    public List<string> m_TglOnParam = [], m_TglOffParam = [];

    /// <summary>Applies the new state of the toggle. Templates add this method to the toggle's list of change events.</summary>
    public void OnValueChange()
    {
        if (!m_Toggle.IsAlive()) return;
        var isOn = m_Toggle.value;
        foreach (var tweener in m_TargetTweener) tweener.Play(isOn);
        foreach (var target in m_TargetActive) target.SetActive(isOn);
        foreach (var target in m_TargetUnActive) target.SetActive(!isOn);

        var clip = isOn ? m_TglOnAniName : m_TglOffAniName;
        var speed = isOn ? m_TglAniSpeed.X : m_TglAniSpeed.Y;
        foreach (var animation in m_TargetAni) Play(animation, clip, speed);

        var method = isOn ? m_TglOnMethod : m_TglOffMethod;
        var arguments = isOn ? m_TglOnParam : m_TglOffParam;
        if (m_NotifyTarget.IsAlive() && method.Length > 0) MethodCalls.Call(m_NotifyTarget, method, arguments);
    }

    static void Play(Animation animation, string clip, float speed)
    {
        if (clip.Length == 0) clip = animation.DefaultClip is { } defaultClip ? defaultClip.Name : "";
        if (animation[clip] is not { } state) return;
        state.Speed = speed;
        state.Time = speed > 0f ? 0f : state.Length;
        animation.Play(clip);
    }
}
