namespace Trelm.UI;

/// <summary>Shows the text of a label as if it were being typed, faster and faster.</summary>
[Exposed]
public sealed class UITweenText : Component
{
    /// <summary>The label that shows the text.</summary>
    public UILabel? m_label;

    /// <summary>The current typing speed, in characters per second.</summary>
    public float m_speed = 4f;

    /// <summary>The maximum typing speed, in characters per second.</summary>
    public float m_Maxspeed = 40f;

    /// <summary>
    /// A copy of <see cref="m_Maxspeed"/> that scripts can read. Each frame overwrites it, so set the other field instead.
    /// </summary>
    public float m_AcMaxSpeed = 8f;

    /// <summary>How much the speed increases after each step, in characters per second.</summary>
    public float m_accelerate = 0.2f;

    /// <summary>True to type faster and faster.</summary>
    public bool m_isAccelerating = true;

    /// <summary>True to type the text again each time the object becomes active.</summary>
    public bool m_ResetOnEnable = true;

    /// <summary>Name of the sound that is played at each step, or empty for no sound.</summary>
    public string? m_eventPath = "";

    /// <summary>Called when the whole text has been typed.</summary>
    [NonSerialized] public Action? OnFinish;

    /// <summary>The whole text.</summary>
    string m_originStr = "";

    /// <summary>Length of the part that has been typed.</summary>
    int m_strEndIndex;

    /// <summary>Seconds since the last step.</summary>
    float m_timeCount;
    bool m_isFinished;

    /// <summary>Plays the sound with a name at a position in the world. The game's sound system sets this callback.</summary>
    [NotExposed] public static Action<string, Vector3>? PlaySound { get; set; }

    /// <summary>Types a text from its beginning.</summary>
    public void ResetText(string? text)
    {
        m_originStr = text ?? "";
        m_isFinished = false;
        m_timeCount = 0f;
        m_strEndIndex = 0;
    }

    /// <summary>Types the rest of the text at maximum speed.</summary>
    public void finishTween()
    {
        m_isAccelerating = false;
        m_speed = m_Maxspeed;
    }

    /// <summary>Shows the whole text at once, without calling <see cref="OnFinish"/>.</summary>
    public void SetEndShowText()
    {
        m_isFinished = true;
        if (m_label.IsAlive()) m_label.text = m_originStr;
    }

    /// <summary>Returns true when the whole text is visible.</summary>
    public bool isFinished() => m_isFinished;

    /// <summary>Starts typing from the beginning if <see cref="m_ResetOnEnable"/> is set. Scripts may call this method, too.</summary>
    public void OnEnable()
    {
        if (m_ResetOnEnable && m_originStr.Length > 0) ResetText(m_originStr);
    }

    protected override void OnCreated()
    {
        if (!m_label.IsAlive()) m_label = Object.GetOrAdd<UILabel>();
        // Type the label's own text, unless a script has set another one before this object became active.
        if (m_originStr.Length == 0) ResetText(m_label.text);
    }

    protected override void OnEnabled() => OnEnable();

    /// <summary>Types the next step, which has one character or more, as soon as its time has come.</summary>
    protected override void OnFrame()
    {
        if (m_originStr.Length == 0) m_isFinished = true;
        if (m_isFinished) return;
        // Scripts can read the maximum speed from this field, too.
        m_AcMaxSpeed = m_Maxspeed;
        m_timeCount += Clock.Delta;
        if (m_timeCount > 1f / m_speed)
        {
            var characterCount = (int)(m_timeCount * m_speed);
            m_strEndIndex = FindStepEnd(characterCount);
            m_timeCount = 0f;
            if (!string.IsNullOrEmpty(m_eventPath)) PlaySound?.Invoke(m_eventPath, Transform.Position);
            if (m_isAccelerating) m_speed = MathF.Min(m_speed + m_accelerate, m_Maxspeed);
            if (m_label.IsAlive()) m_label.text = m_originStr[..m_strEndIndex];
        }
        // Until the first step, the label stays empty.
        else if (m_strEndIndex == 0 && m_label.IsAlive()) m_label.text = "";
        if (m_strEndIndex < m_originStr.Length) return;
        m_isFinished = true;
        OnFinish?.Invoke();
    }

    /// <summary>
    /// Returns where a step of this many characters ends. Formatting codes in brackets, and characters that form one letter, are never
    /// split.
    /// </summary>
    int FindStepEnd(int characterCount)
    {
        var end = Math.Min(m_strEndIndex + characterCount, m_originStr.Length);
        // If a code such as [b] begins within the step or directly after it, the step ends after the code.
        var codeStart = m_originStr.IndexOf('[', m_strEndIndex);
        while (codeStart >= 0 && codeStart <= end)
        {
            var codeEnd = m_originStr.IndexOf(']', codeStart);
            if (codeEnd < 0) break;
            end = Math.Max(end, codeEnd + 1);
            codeStart = m_originStr.IndexOf('[', codeEnd + 1);
        }
        // Combining marks, for example, belong to the character before them.
        while (end < m_originStr.Length && LineBreaks.IsAttached(m_originStr[end])) end++;
        return end;
    }
}
