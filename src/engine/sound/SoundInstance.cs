using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>One playing of a sound, which can be started again and again.</summary>
public sealed unsafe class SoundInstance
{
    /// <summary>Of a short sound that starts so often within so many seconds and units, more than these would only be louder.</summary>
    const int MostAtOnce = 3;
    const float AtOnce = 0.1f, OnePlace = 5f;

    readonly SoundBus bus;
    readonly bool loops;
    readonly float[] parameters;
    uint voice;
    SoundStream? stream;
    float time, fadeLeft, loudness, gain, pitch;
    Vector3 placed;
    bool isDrowned;

    /// <param name="isOnce">Ends also a sound that would loop, for who keeps nothing to stop it by.</param>
    internal SoundInstance(SoundEvent sound, bool isOnce = false)
    {
        Event = sound;
        loops = sound.Loop && !isOnce;
        bus = SoundBus.Get(sound.Bus);
        parameters = [.. sound.Parameters.Select(parameter => parameter.Value)];
        (Near, Far) = (sound.Near, sound.Far);
    }

    public SoundEvent Event { get; }
    public bool IsPlaying { get; private set; }
    public Vector3 Position { get; set; }
    public float Volume { get; set; } = 1f;

    /// <summary>The event's own distances until others are set.</summary>
    public float Near { get; set; }
    public float Far { get; set; }

    /// <summary>Plays from the beginning.</summary>
    public void Start()
    {
        Silence();
        if (Event.Clip == null) return;
        (time, fadeLeft) = (0f, float.PositiveInfinity);
        isDrowned = IsOneOfMany();
        if (!Sound.Playing.Contains(this)) Sound.Playing.Add(this);
        IsPlaying = true;
        // now, not with the frame: a click is heard at once
        Update(0f);
    }

    /// <param name="fade">Falls silent as the event says; otherwise at once.</param>
    public void Stop(bool fade = true)
    {
        if (fade) fadeLeft = MathF.Min(fadeLeft, Event.FadeOut);
        if (!fade || fadeLeft <= 0f) End();
    }

    /// <summary>False where the event has no such parameter.</summary>
    public bool SetParameter(string name, float value)
    {
        for (var i = 0; i < parameters.Length; i++)
        {
            if (!Event.Parameters[i].Name.Equals(name, StringComparison.OrdinalIgnoreCase)) continue;
            parameters[i] = value;
            return true;
        }
        return false;
    }

    /// <summary>Once a frame; the sound leaves the list of the playing ones when it has ended.</summary>
    internal void Update(float seconds)
    {
        if (!IsPlaying) return;
        var (volume, speed) = (Event.Volume * Volume * bus.Level, 1f);
        for (var i = 0; i < parameters.Length; i++)
        {
            volume *= Event.Parameters[i].Volume?.Evaluate(parameters[i]) ?? 1f;
            speed *= Event.Parameters[i].Pitch?.Evaluate(parameters[i]) ?? 1f;
        }
        time += seconds * speed;
        if (float.IsFinite(fadeLeft))
        {
            fadeLeft -= seconds;
            volume *= Math.Clamp(fadeLeft / Event.FadeOut, 0f, 1f);
        }
        if (fadeLeft <= 0f || HasEnded)
        {
            End();
            return;
        }
        loudness = volume * (Event.Positional ? Math.Clamp((Far - Vector3.Distance(Position, Sound.ListenerPosition)) / MathF.Max(Far - Near, 0.001f), 0f, 1f) : 1f);
        // what cannot be heard keeps its time but no voice; only a long sound could not find back to its place
        if (!Event.Clip!.IsLong && (loudness <= 0f || isDrowned)) Silence();
        else if (voice != 0 || Speak()) Tune(volume, speed);
    }

    internal void End()
    {
        Silence();
        IsPlaying = false;
    }

    bool IsOneOfMany()
    {
        if (loops) return false;
        var heard = 0;
        foreach (var other in Sound.Playing)
            if (other != this && other.Event == Event && other is { IsPlaying: true, isDrowned: false, time: <= AtOnce }
                && (!Event.Positional || Vector3.Distance(other.Position, Position) <= OnePlace)) heard++;
        return heard >= MostAtOnce;
    }

    bool HasEnded
    {
        get
        {
            if (Event.Length <= 0f) return true;
            if (loops) return false;
            if (voice == 0) return time >= Event.Length;
            return stream?.HasEnded ?? IsStill;
        }
    }

    bool IsStill
    {
        get
        {
            int state;
            alGetSourcei(voice, State, &state);
            return state != Playing;
        }
    }

    bool Speak()
    {
        if (!Sound.Device.TryTake(out voice) && !TakeFromQuieter()) return false;
        var clip = Event.Clip!;
        var positional = Event.Positional ? 1 : 0;
        alSourcei(voice, Looping, loops && !clip.IsLong ? 1 : 0);
        if (clip.IsLong) stream = new(clip, voice, loops);
        else
        {
            alSourcei(voice, OpenAl.Buffer, (int)clip.Buffer.Id);
            alSourcei(voice, SampleOffset, (int)((long)(time * clip.Rate) % clip.SampleCount));
        }
        alSourcei(voice, SourceRelative, 1 - positional);
        alSourcei(voice, Spatialise, positional);
        alSourcef(voice, RolloffFactor, positional);
        alSourcef(voice, ReferenceDistance, Near);
        alSourcef(voice, MaxDistance, MathF.Max(Far, Near + 0.001f));
        (gain, pitch, placed) = (-1f, -1f, new(float.NaN));
        return true;
    }

    /// <summary>With all voices taken, the quietest falls silent for one that is clearly louder; it keeps its time and comes back when a voice is free.</summary>
    bool TakeFromQuieter()
    {
        SoundInstance? quietest = null;
        var least = loudness / 2f;  // less of a difference, and two would take the voice from each other in turn
        foreach (var other in Sound.Playing)
            if (other.voice != 0 && other.stream is null && other.loudness < least) (quietest, least) = (other, other.loudness);
        quietest?.Silence();
        return quietest is not null && Sound.Device.TryTake(out voice);
    }

    void Tune(float volume, float speed)
    {
        var isNew = gain < 0f;
        if (gain != volume) alSourcef(voice, Gain, gain = volume);
        if (pitch != speed) alSourcef(voice, Pitch, pitch = MathF.Max(speed, 0.01f));
        var place = Event.Positional ? Position : Vector3.Zero;
        if (placed != place)
        {
            placed = place;
            // the mixer is right-handed
            alSource3f(voice, OpenAl.Position, place.X, place.Y, -place.Z);
        }
        if (stream is not null && !isNew) stream.Refill();
        // what loops stands still after the sound card was lost
        else if (isNew || loops && IsStill) alSourcePlay(voice);
    }

    void Silence()
    {
        if (voice == 0) return;
        Sound.Device.GiveBack(voice);
        voice = 0;
        stream?.Dispose();
        stream = null;
    }
}
