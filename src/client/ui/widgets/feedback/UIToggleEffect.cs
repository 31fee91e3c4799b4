namespace Trelm.UI;

/// <summary>
/// Reacts to a toggle being switched on or off: plays tweens and animation clips, shows or hides objects, and can call a method.
/// </summary>
public sealed class UIToggleEffect : Component
{
    /// <summary>The toggle to react to.</summary>
    public ToggleButton? m_Toggle;

    /// <summary>Animations that play forward when the toggle is switched on, and backward when it is switched off.</summary>
    public List<Tween> m_TargetTweener = [];

    /// <summary>Objects that are active while the toggle is on.</summary>
    public List<GameObject> m_TargetActive = [];

    /// <summary>Objects that are active while the toggle is off.</summary>
    public List<GameObject> m_TargetUnActive = [];

    /// <summary>Components that play an animation clip with each change.</summary>
    public List<Animation> m_TargetAni = [];

    /// <summary>
    /// Playing speed of the clips when the toggle is switched on (X) and off (Y). A negative speed plays them backwards from their end.
    /// </summary>
    public Vector2 m_TglAniSpeed = new(1f, -1f);

    /// <summary>
    /// Names of the clips that are played when the toggle is switched on and off. An empty name selects the default clip.
    /// </summary>
    public string m_TglOnAniName = "", m_TglOffAniName = "";

    /// <summary>The component whose method is called with each change, or null.</summary>
    public Component? m_NotifyTarget;

    /// <summary>Names of the methods to call when the toggle is switched on and off. An empty name calls nothing.</summary>
    public string m_TglOnMethod = "", m_TglOffMethod = "";

    /// <summary>Arguments for the methods <see cref="m_TglOnMethod"/> and <see cref="m_TglOffMethod"/>.</summary>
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

    /// <summary>Plays a clip from its start, or from its end if the speed is negative.</summary>
    static void Play(Animation animation, string clip, float speed)
    {
        if (clip.Length == 0) clip = animation.DefaultClip is { } defaultClip ? defaultClip.Name : "";
        if (animation[clip] is not { } state) return;
        state.Speed = speed;
        state.Time = speed > 0f ? 0f : state.Length;
        animation.Play(clip);
    }
}
