namespace Trelm.UI;

/// <summary>Scrolls a text that is wider than its panel to the left, pauses at the end and starts again.</summary>
[Exposed]
public sealed class RollLabel : Component
{
    public UILabel? m_label;

    /// <summary>Scrolling speed, in UI units per second.</summary>
    public float speed = 1f;

    /// <summary>Pauses before and after the scrolling, in seconds.</summary>
    public float startPauseTime, endPauseTime;

    /// <summary>The panel of this object, which clips the text.</summary>
    WidgetPanel? _panel;

    /// <summary>Original width of the panel.</summary>
    float _width;

    /// <summary>Seconds that the text has been resting at the start or at the end.</summary>
    float _startPauseTime, _endPauseTime;

    /// <summary>
    /// Resizes the visible region of the panel. Its left side lies at x = 0, where the text begins. Use this only for a width close to the
    /// original one: the distance that the text scrolls does not change.
    /// </summary>
    public void SetRect(int width, int height)
    {
        if (_panel.IsAlive()) _panel.SetRect(centerX: width / 2, centerY: 0f, width, height);
    }

    /// <summary>Shows another text, and scrolls it from its beginning.</summary>
    public void SetText(string? text)
    {
        if (!m_label.IsAlive()) return;
        m_label.text = text ?? "";
        m_label.Transform.LocalPosition = default;
        _startPauseTime = 0f;
    }

    protected override void OnCreated()
    {
        _panel = Get<WidgetPanel>();
        _width = _panel.IsAlive() ? _panel.width : 0f;
    }

    /// <summary>Scrolls the text to the left until its end is visible, and back to its beginning after a pause.</summary>
    protected override void OnFixedStep()
    {
        if (!_panel.IsAlive() || !m_label.IsAlive()) return;
        var panelWidth = _width;
        var textFits = panelWidth >= m_label.width;
        if (textFits) return;
        // startPauseTime and endPauseTime are the settings. The fields with an underscore count how long the current pause has lasted.
        var isStartPauseOver = _startPauseTime > startPauseTime;
        var isEndPauseOver = _endPauseTime > endPauseTime;
        // The text begins at x = 0 and moves to the left. Its end is visible when it has moved by the width that does not fit.
        var x = m_label.Transform.LocalPosition.X;
        var hasReachedEnd = x < panelWidth - m_label.width;
        if (hasReachedEnd)
        {
            if (isEndPauseOver) m_label.Transform.LocalPosition = default;
            else _endPauseTime += Clock.FixedStep;
            _startPauseTime = 0f;
        }
        else
        {
            if (isStartPauseOver) m_label.Transform.LocalPosition = new(x - Clock.FixedStep * speed, 0f, 0f);
            else _startPauseTime += Clock.FixedStep;
            _endPauseTime = 0f;
        }
    }
}
