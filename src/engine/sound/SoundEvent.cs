namespace Trelm.Engine;

/// <summary>Describes how a sound is played: its recording, its bus, and how distance and parameters change it.</summary>
public sealed class SoundEvent
{
    /// <summary>The path by which the game finds the sound, for example "event:/UI/Click".</summary>
    [Serialised] public string Path { get; set; } = "";

    /// <summary>The recording.</summary>
    [Serialised] public SoundClip? Clip { get; set; }

    /// <summary>Path of the <see cref="SoundBus"/> to which the sound belongs.</summary>
    [Serialised] public string Bus { get; set; } = SoundBus.MasterPath;
    [Serialised] public float Volume { get; set; } = 1f;
    [Serialised] public bool Loop { get; set; }

    /// <summary>True when the sound comes from a position in the world. Otherwise it is equally loud everywhere.</summary>
    [Serialised] public bool Positional { get; set; }

    /// <summary>The distance up to which the sound has its full volume.</summary>
    [Serialised] public float Near { get; set; } = 1f;

    /// <summary>The distance from which on the sound is silent.</summary>
    [Serialised] public float Far { get; set; } = 60f;

    /// <summary>Seconds that the sound takes to fade out when it is stopped.</summary>
    [Serialised] public float FadeOut { get; set; }

    [Serialised] public List<SoundParameter> Parameters { get; set; } = [];

    /// <summary>Length in seconds, or 0 when there is no recording.</summary>
    public float Length => Clip == null ? 0f : Clip.Length;

    /// <summary>Creates an instance of the sound, which can then be started.</summary>
    public SoundInstance Create() => new(this);

    /// <summary>Decodes a short sound now instead of when it is first played. May be called from any thread.</summary>
    public void Load()
    {
        if (Clip is { IsLong: false }) _ = Clip.Buffer;
    }
}
