namespace Trelm.Battle;

/// <summary>Plays all pieces of an effect and its particles as one. What is added below it later doesn't belong to it.</summary>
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

    /// <summary>Kept for those who count an effect's life; it only goes back to 0 by itself.</summary>
    public float ElapsedLifeTime { get; set; }

    public float deltaTime => m_State == PlayState.Play ? Clock.Delta * m_Speed : 0f;
    public bool isPlaying => (m_State & PlayState.Play) != 0;
    public bool isPaused => (m_State & PlayState.Pause) != 0;
    public bool isStoped => (m_State & PlayState.Stop) != 0;

    public void InitComps()
    {
        if (m_bInit) return;
        m_bInit = true;
        m_FXComps = [.. Object.GetAllBelow<FX_Component>(includeInactive: true)];
        m_ParticleComps = [.. Object.GetAllBelow<ParticleSystem>(includeInactive: true)];
    }

    /// <summary>Goes on where it was paused.</summary>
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

    /// <summary>Leaves whatever the effect hung on.</summary>
    public void Reset()
    {
        ElapsedLifeTime = 0f;
        Transform.SetParent(null);
    }
}
