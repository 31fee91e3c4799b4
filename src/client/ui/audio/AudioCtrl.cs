namespace Trelm.UI;

/// <summary>Plays one sound at a time at a position in the world, with its own distances between which the volume decreases.</summary>
public sealed class AudioCtrl(float minDistance, float maxDistance)
{
    /// <summary>The sound that was played last, or null after it was stopped.</summary>
    SoundInstance? m_instance;

    /// <summary>Stops the previous sound and plays another one.</summary>
    public void Play(string evt, Vector3 position)
    {
        Clear();
        if (Sound.Find(evt) is not { } sound)
        {
            Log.Error($"No sound is named '{evt}'.");
            return;
        }
        m_instance = sound.Create();
        m_instance.Near = minDistance;
        m_instance.Far = maxDistance;
        m_instance.Position = position;
        m_instance.Start();
    }

    public void Stop(bool fadeout)
    {
        m_instance?.Stop(fadeout);
        m_instance = null;
    }

    /// <summary>Stops the sound at once.</summary>
    public void Clear() => Stop(fadeout: false);

    /// <summary>Returns true while the sound plays, like <see cref="IsPlaying"/>.</summary>
    public bool Check() => IsPlaying();

    public void SetParameterValue(string name, float value) => m_instance?.SetParameter(name, value);

    public void SetAudioPostion(Vector3 position)
    {
        if (m_instance is not null) m_instance.Position = position;
    }

    public bool IsPlaying() => m_instance is { IsPlaying: true };
}
