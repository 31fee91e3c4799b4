using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>One playing sound. It can be stopped and started again.</summary>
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

    /// <param name="isOnce">
    /// True to play a looping sound only once, for callers that do not keep the instance and could not stop it.
    /// </param>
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

    /// <summary>The distance up to which the sound has its full volume. The event sets it first.</summary>
    public float Near { get; set; }
    /// <summary>The distance from which on the sound is silent. The event sets it first.</summary>
    public float Far { get; set; }

    /// <summary>Plays the sound from its beginning.</summary>
    public void Start()
    {
        Silence();
        if (Event.Clip == null) return;
        (time, fadeLeft) = (0f, float.PositiveInfinity);
        isDrowned = IsOneOfMany();
        if (!Sound.Playing.Contains(this)) Sound.Playing.Add(this);
        IsPlaying = true;
        // Start the sound now instead of later in this frame, so that a click is heard at once.
        Update(0f);
    }

    /// <param name="fade">True to fade the sound out as the event says, false to end it at once.</param>
    public void Stop(bool fade = true)
    {
        if (fade) fadeLeft = MathF.Min(fadeLeft, Event.FadeOut);
        if (!fade || fadeLeft <= 0f) End();
    }

    /// <summary>Sets a parameter of the sound. Returns false when the event has no parameter with this name.</summary>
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

    /// <summary>Updates the volume, speed and position of the sound in every frame, and ends it when it is over or has faded out.</summary>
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
        // A sound that cannot be heard gives its voice back, and only its time goes on. A long sound keeps its voice, because its stream
        // could not continue at the right position later.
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

    /// <summary>
    /// Takes the voice of the quietest sound when all voices are in use and this sound is clearly louder. The time of the quieter sound
    /// goes on, and it is heard again when a voice is free.
    /// </summary>
    bool TakeFromQuieter()
    {
        SoundInstance? quietest = null;
        var least = loudness / 2f; // With a smaller difference, two sounds would keep taking the voice from each other.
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
            // OpenAL uses a right-handed space and the engine a left-handed one, so z changes its sign.
            alSource3f(voice, OpenAl.Position, place.X, place.Y, -place.Z);
        }
        if (stream is not null && !isNew) stream.Refill();
        // A looping sound also has to be started again after the sound card was lost, which stops it.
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
