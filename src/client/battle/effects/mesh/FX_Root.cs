namespace Trelm.Battle;

/// <summary>
/// The top object of an effect. It plays, pauses and stops all parts and particle systems below it together. They are collected only once,
/// so objects that are added later do not belong to the effect.
/// </summary>
public sealed class FX_Root : Component, IFX_Root
{
    [Flags]
    public enum PlayState { Play = 1, Pause = 2, Stop = 4 }

    public float m_Speed = 1f;

    PlayState m_State = PlayState.Play;
    FX_Component[] m_FXComps = [];
    ParticleSystem[] m_ParticleComps = [];
    bool m_bInit;

    public float speed
    {
        get => m_Speed;
        set
        {
            if (m_Speed == value) return;
            m_Speed = value;
            InitComps();
            foreach (var piece in m_FXComps) piece.m_Speed = value;
            foreach (var particles in m_ParticleComps) particles.SimulationSpeed = value;
        }
    }

    /// <summary>Seconds for which the effect has existed. Callers have to count them: this class only sets the value back to 0.</summary>
    public float ElapsedLifeTime { get; set; }

    public float deltaTime => m_State == PlayState.Play ? Clock.Delta * m_Speed : 0f;
    public bool isPlaying => (m_State & PlayState.Play) != 0;
    public bool isPaused => (m_State & PlayState.Pause) != 0;
    public bool isStoped => (m_State & PlayState.Stop) != 0;

    /// <summary>Collects all parts and particle systems of the effect. Further calls do nothing.</summary>
    public void InitComps()
    {
        if (m_bInit) return;
        m_bInit = true;
        m_FXComps = [.. Object.GetAllBelow<FX_Component>(includeInactive: true)];
        m_ParticleComps = [.. Object.GetAllBelow<ParticleSystem>(includeInactive: true)];
    }

    /// <summary>Starts the effect, or continues it after a pause.</summary>
    public void Play()
    {
        InitComps();
        m_State = PlayState.Play;
        foreach (var piece in m_FXComps) piece.Play();
        foreach (var particles in m_ParticleComps) particles.Play();
    }

    public void Pause()
    {
        InitComps();
        m_State = PlayState.Pause;
        foreach (var piece in m_FXComps) piece.Pause();
        foreach (var particles in m_ParticleComps) particles.Pause();
    }

    /// <summary>Returns to the start, removes all particles, and waits for <see cref="Play"/>.</summary>
    public void Stop()
    {
        InitComps();
        m_State = PlayState.Stop;
        ElapsedLifeTime = 0f;
        foreach (var piece in m_FXComps) piece.Stop();
        foreach (var particles in m_ParticleComps)
        {
            particles.Clear();
            particles.Stop();
        }
    }

    /// <summary>Plays the effect from the beginning.</summary>
    public void Restart()
    {
        InitComps();
        m_State = PlayState.Play;
        ElapsedLifeTime = 0f;
        foreach (var piece in m_FXComps) piece.Restart();
        foreach (var particles in m_ParticleComps)
        {
            particles.Clear();
            particles.Stop();
            particles.Play();
        }
    }

    /// <summary>Sets the life time back to 0 and detaches the effect from its parent object.</summary>
    public void Reset()
    {
        ElapsedLifeTime = 0f;
        Transform.SetParent(null);
    }
}
