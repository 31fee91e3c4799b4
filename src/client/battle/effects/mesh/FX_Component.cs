namespace Trelm.Battle;

/// <summary>A piece of an effect that is made of meshes and curves. It starts over whenever it is enabled.</summary>
public abstract class FX_Component : Component
{
    [Flags]
    public enum PlayState { Play = 1, Pause = 2, Stop = 4 }

    public float m_Speed = 1f;

    internal PlayState m_State = PlayState.Play;
    bool isRecorded;

    public float speed { get => m_Speed; set => m_Speed = value; }

    /// <summary>Seconds played since the last start.</summary>
    public float elapsedTime { get; set; }

    /// <summary>What this frame adds; nothing unless it plays.</summary>
    public float deltaTime => m_State == PlayState.Play ? Clock.Delta * m_Speed : 0f;

    public bool isPlaying => (m_State & PlayState.Play) != 0;
    public bool isPaused => (m_State & PlayState.Pause) != 0;
    public bool isStoped => (m_State & PlayState.Stop) != 0;

    public void Play() => m_State = PlayState.Play;
    public void Pause() => m_State = PlayState.Pause;

    /// <summary>Stays at the start until it is played.</summary>
    public void Stop()
    {
        m_State = PlayState.Stop;
        Init();
    }

    public virtual void Restart()
    {
        Enabled = !Enabled;
        Enabled = !Enabled;
        m_State = PlayState.Play;
    }

    /// <summary>Goes back to the start. An effect may be stopped before this piece of it was ever shown.</summary>
    public virtual void Init()
    {
        elapsedTime = 0f;
        if (isRecorded) return;
        isRecorded = true;
        RecordInit();
    }

    /// <summary>Remembers how the template stands, before anything moves.</summary>
    public virtual void RecordInit() { }

    protected override void OnEnabled() => Init();
}
