namespace Trelm.Engine;

/// <summary>How one sound is played: its recording, its bus, and what distance and parameters do to it.</summary>
public sealed class SoundEvent
{
    [Serialised] public string Path { get; set; } = "";
    [Serialised] public SoundClip? Clip { get; set; }
    [Serialised] public string Bus { get; set; } = SoundBus.MasterPath;
    [Serialised] public float Volume { get; set; } = 1f;
    [Serialised] public bool Loop { get; set; }

    /// <summary>Comes from a place in the world; otherwise it is heard the same everywhere.</summary>
    [Serialised] public bool Positional { get; set; }

    /// <summary>Full volume up to here.</summary>
    [Serialised] public float Near { get; set; } = 1f;

    /// <summary>Nothing is heard from here on.</summary>
    [Serialised] public float Far { get; set; } = 60f;

    /// <summary>Seconds that it takes to fall silent when it is stopped gently.</summary>
    [Serialised] public float FadeOut { get; set; }

    [Serialised] public List<SoundParameter> Parameters { get; set; } = [];

    /// <summary>In seconds; 0 while it has no recording.</summary>
    public float Length => Clip == null ? 0f : Clip.Length;

    public SoundInstance Create() => new(this);

    /// <summary>Decodes a short sound now instead of when it is first heard. Any thread may do so.</summary>
    public void Load()
    {
        if (Clip is { IsLong: false }) _ = Clip.Buffer;
    }
}
