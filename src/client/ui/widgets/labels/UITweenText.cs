namespace Trelm.UI;

/// <summary>Types a label's text, faster and faster.</summary>
[Exposed]
public sealed class UITweenText : Component
{
    public UILabel? m_label;

    /// <summary>In characters a second.</summary>
    public float m_speed = 4f, m_Maxspeed = 40f;

    /// <summary>Follows <see cref="m_Maxspeed"/>: what is written here lasts until the next frame.</summary>
    public float m_AcMaxSpeed = 8f;

    /// <summary>Added to the speed at every step.</summary>
    public float m_accelerate = 0.2f;

    public bool m_isAccelerating = true, m_ResetOnEnable = true;

    /// <summary>The sound of a step; empty for silence.</summary>
    public string m_eventPath = "";

    [NonSerialized] public Action? OnFinish;

    string m_originStr = "";
    int m_strEndIndex;
    float m_timeCount;
    bool m_isFinished;

    /// <summary>Plays a sound at a place of the world; the game's sound fills it in.</summary>
    [NotExposed] public static Action<string, Vector3>? PlaySound { get; set; }

    public void ResetText(string? text)
    {
        m_originStr = text ?? "";
        m_isFinished = false;
        m_timeCount = 0f;
        m_strEndIndex = 0;
    }

    /// <summary>Types the rest at full speed.</summary>
    public void finishTween() => (m_isAccelerating, m_speed) = (false, m_Maxspeed);

    /// <summary>Shows the rest at once, and tells nobody.</summary>
    public void SetEndShowText()
    {
        m_isFinished = true;
        if (m_label.IsAlive()) m_label.text = m_originStr;
    }

    public bool isFinished() => m_isFinished;

    /// <summary>Begins anew where that is wanted; scripts may call it, too.</summary>
    public void OnEnable()
    {
        if (m_ResetOnEnable && m_originStr.Length > 0) ResetText(m_originStr);
    }

    protected override void OnCreated()
    {
        if (!m_label.IsAlive()) m_label = Object.GetOrAdd<UILabel>();
        // scripts may have given it a text before it was first shown
        if (m_originStr.Length == 0) ResetText(m_label.text);
    }

    protected override void OnEnabled() => OnEnable();

    protected override void OnFrame()
    {
        if (m_originStr.Length == 0) m_isFinished = true;
        if (m_isFinished) return;
        m_AcMaxSpeed = m_Maxspeed;
        m_timeCount += Clock.Delta;
        if (m_timeCount > 1f / m_speed)
        {
            m_strEndIndex = StepEnd((int)(m_timeCount * m_speed));
            m_timeCount = 0f;
            if (m_eventPath.Length > 0) PlaySound?.Invoke(m_eventPath, Transform.Position);
            if (m_isAccelerating) m_speed = MathF.Min(m_speed + m_accelerate, m_AcMaxSpeed);
            if (m_label.IsAlive()) m_label.text = m_originStr[..m_strEndIndex];
        }
        else if (m_strEndIndex == 0 && m_label.IsAlive()) m_label.text = "";
        if (m_strEndIndex < m_originStr.Length) return;
        m_isFinished = true;
        OnFinish?.Invoke();
    }

    /// <summary>Where a step of so many characters ends: not within a code in brackets, and not within a letter.</summary>
    int StepEnd(int characters)
    {
        var end = Math.Min(m_strEndIndex + characters, m_originStr.Length);
        for (var open = m_originStr.IndexOf('[', m_strEndIndex); open >= 0 && open <= end; open = m_originStr.IndexOf('[', open + 1))
        {
            var close = m_originStr.IndexOf(']', open);
            if (close < 0) break;
            end = Math.Max(end, close + 1);
            open = close;
        }
        while (end < m_originStr.Length && LineBreaks.IsAttached(m_originStr[end])) end++;
        return end;
    }
}
