namespace Trelm.Battle;

/// <summary>
/// Base class for the parts of an effect that consists of meshes and curves. A part starts from the beginning each time it is enabled.
/// </summary>
public abstract class FX_Component : Component
{
    [Flags]
    public enum PlayState { Play = 1, Pause = 2, Stop = 4 }

    /// <summary>Factor for the speed, where 1 is normal.</summary>
    public float m_Speed = 1f;

    internal PlayState m_State = PlayState.Play;

    /// <summary>True when <see cref="RecordInit"/> has been called.</summary>
    bool isRecorded;

    public float speed { get => m_Speed; set => m_Speed = value; }

    /// <summary>Seconds played since the last start.</summary>
    public float elapsedTime { get; set; }

    /// <summary>Seconds by which the effect advances in this frame. 0 unless it is playing.</summary>
    public float deltaTime => m_State == PlayState.Play ? Clock.Delta * m_Speed : 0f;

    public bool isPlaying => (m_State & PlayState.Play) != 0;
    public bool isPaused => (m_State & PlayState.Pause) != 0;
    public bool isStoped => (m_State & PlayState.Stop) != 0;

    public void Play() => m_State = PlayState.Play;
    public void Pause() => m_State = PlayState.Pause;

    /// <summary>Returns to the start and waits there until <see cref="Play"/> is called.</summary>
    public void Stop()
    {
        m_State = PlayState.Stop;
        Init();
    }

    /// <summary>Starts from the beginning and plays, even after <see cref="Stop"/> or <see cref="Pause"/>.</summary>
    public virtual void Restart()
    {
        // Switching the component off and on, or the other way round, calls OnEnabled, which returns to the start.
        Enabled = !Enabled;
        Enabled = !Enabled;
        m_State = PlayState.Play;
    }

    /// <summary>
    /// Returns to the start. The first call also records the original state of the object. This must work even if the part was never
    /// enabled, because an effect can be stopped before all its parts have been shown.
    /// </summary>
    public virtual void Init()
    {
        elapsedTime = 0f;
        if (isRecorded) return;
        isRecorded = true;
        RecordInit();
    }

    /// <summary>Records the original state of the object. Called once, before the effect changes anything.</summary>
    public virtual void RecordInit() { }

    protected override void OnEnabled() => Init();
}
