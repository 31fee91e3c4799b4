namespace Trelm.Tools;

/// <summary>
/// Detects whether a touch moves or rests. It counts as moved once it travels farther than <see cref="m_moveThreshold"/> pixels within one
/// frame.
/// </summary>
public sealed class TestUI : Component
{
    /// <summary>Height of the object when the component starts. Nothing reads it.</summary>
    public float m_initialHeight = 30f;

    /// <summary>The distance, in pixels, that a touch can travel in one frame without counting as moved.</summary>
    public float m_moveThreshold = 0.1f;

    /// <summary>Position of the touch in the last frame, in pixels.</summary>
    Vector2 m_touchPosition;

    /// <summary>True while the screen is touched.</summary>
    public bool m_pressed { get; private set; }

    /// <summary>True once the current touch has moved. The initial value has no meaning: the first frame replaces it.</summary>
    public bool m_moved { get; private set; } = true;

    /// <summary>Loads the example's scene again. Meant for a button.</summary>
    public void RestartScene() => Scenes.Load("island01");

    protected override void OnStarted() => m_initialHeight = Transform.Position.Y;

    /// <summary>Updates <see cref="m_pressed"/> and <see cref="m_moved"/> from the position of the first touch.</summary>
    protected override void OnFrame()
    {
        var isTouched = Input.TouchCount > 0 && Input.GetTouch(0).Phase is not (TouchPhase.Ended or TouchPhase.Canceled);
        if (!isTouched)
        {
            m_pressed = false;
            m_moved = false;
            return;
        }
        var position = Input.GetTouch(0).Position;
        if (!m_pressed)
        {
            m_pressed = true;
            m_moved = false;
        }
        else if (Vector2.Distance(position, m_touchPosition) > m_moveThreshold) m_moved = true;
        m_touchPosition = position;
    }
}
