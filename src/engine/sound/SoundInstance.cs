using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>
/// A sound that can be started, stopped and started again. While it plays, it needs one of a limited number of voices to be heard. Without
/// a voice, only its time goes on.
/// </summary>
public sealed unsafe class SoundInstance
{
    /// <summary>
    /// How many instances of the same sound are heard when they start at almost the same time and place. More would only make it louder.
    /// </summary>
    const int MostCopies = 3;

    /// <summary>Instances of the same sound that start within this number of seconds count for <see cref="MostCopies"/>.</summary>
    const float SameTime = 0.1f;

    /// <summary>Instances of the same sound within this distance, in world units, count for <see cref="MostCopies"/>.</summary>
    const float SamePlace = 5f;

    readonly SoundBus bus;
    readonly bool loops;

    /// <summary>The current values of the parameters, in the order of <see cref="SoundEvent.Parameters"/>.</summary>
    readonly float[] parameters;

    /// <summary>The voice that plays this sound (a source of OpenAL), or 0 while the sound has none.</summary>
    uint voice;

    /// <summary>Passes the pieces of a long sound to the voice. Null for a short sound.</summary>
    SoundStream? stream;

    /// <summary>Position in the sound, in seconds.</summary>
    float time;

    /// <summary>Value of <see cref="fadeRemaining"/> while the sound is not fading out.</summary>
    const float NotFading = float.PositiveInfinity;

    /// <summary>Seconds until the sound has faded out, or <see cref="NotFading"/>.</summary>
    float fadeRemaining;

    /// <summary>Volume at the position of the listener, to compare with other sounds.</summary>
    float loudness;

    /// <summary>The volume that the voice was last set to, or -1 for a new voice.</summary>
    float sentVolume;

    /// <summary>The pitch that the voice was last set to, or -1 for a new voice.</summary>
    float sentPitch;

    /// <summary>The position that the voice was last set to, or NaN for a new voice.</summary>
    Vector3 sentPosition;

    /// <summary>True when enough copies of this sound were playing when it started, so that this one is not heard.</summary>
    bool isSurplus;

    /// <param name="isOnce">
    /// True to play a looping sound only once, for callers that do not keep the instance and could not stop it.
    /// </param>
    internal SoundInstance(SoundEvent sound, bool isOnce = false)
    {
        Event = sound;
        loops = sound.Loop && !isOnce;
        bus = SoundBus.Get(sound.Bus);
        parameters = [.. sound.Parameters.Select(parameter => parameter.Value)];
        Near = sound.Near;
        Far = sound.Far;
    }

    public SoundEvent Event { get; }
    public bool IsPlaying { get; private set; }
    public Vector3 Position { get; set; }
    public float Volume { get; set; } = 1f;

    /// <summary>The distance up to which the sound has its full volume. The initial value is that of <see cref="Event"/>.</summary>
    public float Near { get; set; }

    /// <summary>The distance from which on the sound is silent. The initial value is that of <see cref="Event"/>.</summary>
    public float Far { get; set; }

    /// <summary>Plays the sound from its beginning.</summary>
    public void Start()
    {
        ReleaseVoice();
        if (Event.Clip == null) return;
        time = 0f;
        fadeRemaining = NotFading;
        isSurplus = HasEnoughCopies();
        if (!Sound.Playing.Contains(this)) Sound.Playing.Add(this);
        IsPlaying = true;
        // Start the sound now instead of later in this frame, so that a click is heard at once.
        Update(0f);
    }

    /// <summary>Stops the sound.</summary>
    /// <param name="fade">True to fade the sound out as the event describes it, false to end the sound at once.</param>
    public void Stop(bool fade = true)
    {
        if (fade) fadeRemaining = MathF.Min(fadeRemaining, Event.FadeOut);
        if (!fade || fadeRemaining <= 0f) End();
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
        var volume = Event.Volume * Volume * bus.Level;
        var speed = 1f;
        for (var i = 0; i < parameters.Length; i++)
        {
            volume *= Event.Parameters[i].Volume?.Evaluate(parameters[i]) ?? 1f;
            speed *= Event.Parameters[i].Pitch?.Evaluate(parameters[i]) ?? 1f;
        }
        time += seconds * speed;
        var isFading = float.IsFinite(fadeRemaining);
        if (isFading)
        {
            fadeRemaining -= seconds;
            volume *= Math.Clamp(fadeRemaining / Event.FadeOut, 0f, 1f);
        }
        if (fadeRemaining <= 0f || HasEnded)
        {
            End();
            return;
        }
        // The voice only gets the volume, because OpenAL computes the effect of the distance itself. The loudness includes the distance, to
        // compare this sound with others.
        loudness = volume;
        if (Event.Positional)
        {
            // The volume falls evenly between both distances. They may be equal, so avoid a division by zero.
            var distance = Vector3.Distance(Position, Sound.ListenerPosition);
            loudness *= Math.Clamp((Far - distance) / MathF.Max(Far - Near, 0.001f), 0f, 1f);
        }
        // A sound gives its voice back when it cannot be heard, or when enough copies of it are playing (isSurplus). Then only its time
        // goes on. A long sound keeps its voice, because its stream could not continue at the right position later.
        var isInaudible = loudness <= 0f || isSurplus;
        if (isInaudible && !Event.Clip!.IsLong) ReleaseVoice();
        else if (voice != 0 || TryStartVoice()) UpdateVoice(volume, speed);
    }

    /// <summary>Ends the sound at once.</summary>
    internal void End()
    {
        ReleaseVoice();
        IsPlaying = false;
    }

    /// <summary>
    /// Returns true when enough instances of the same sound have just started near this one, so that this one need not be heard.
    /// </summary>
    bool HasEnoughCopies()
    {
        if (loops) return false;
        var copies = 0;
        foreach (var other in Sound.Playing)
        {
            if (other == this || other.Event != Event) continue;
            var hasJustStarted = other is { IsPlaying: true, isSurplus: false, time: <= SameTime };
            if (!hasJustStarted) continue;
            if (!Event.Positional || Vector3.Distance(other.Position, Position) <= SamePlace) copies++;
        }
        return copies >= MostCopies;
    }

    /// <summary>True when the sound has played to its end, or when its clip was destroyed.</summary>
    bool HasEnded
    {
        get
        {
            if (Event.Length <= 0f) return true;
            if (loops) return false;
            if (voice == 0) return time >= Event.Length;
            return stream?.HasEnded ?? HasVoiceStopped;
        }
    }

    /// <summary>True when the voice has nothing more to play.</summary>
    bool HasVoiceStopped
    {
        get
        {
            int state;
            alGetSourcei(voice, State, &state);
            return state != Playing;
        }
    }

    /// <summary>Takes a voice and prepares it for this sound. Returns false when no voice is available.</summary>
    bool TryStartVoice()
    {
        if (!Sound.Device.TryTake(out voice) && !TryTakeFromQuieterSound()) return false;
        var clip = Event.Clip!;
        // OpenAL expects the numbers 1 and 0 for true and false.
        var positional = Event.Positional ? 1 : 0;
        alSourcei(voice, Looping, loops && !clip.IsLong ? 1 : 0);
        if (clip.IsLong) stream = new(clip, voice, loops);
        else
        {
            alSourcei(voice, OpenAl.Buffer, (int)clip.Buffer.Id);
            // The sound may have played without a voice before, so start where it would be now.
            alSourcei(voice, SampleOffset, (int)((long)(time * clip.Rate) % clip.SampleCount));
        }
        // The position of a sound that is equally loud everywhere is relative to the listener, and stays at zero. With a rolloff factor of
        // 0, the distance has no effect on the volume.
        alSourcei(voice, SourceRelative, 1 - positional);
        alSourcei(voice, Spatialise, positional);
        alSourcef(voice, RolloffFactor, positional);
        alSourcef(voice, ReferenceDistance, Near);
        // OpenAL lowers the volume between both distances, so the second one has to be greater.
        alSourcef(voice, MaxDistance, MathF.Max(Far, Near + 0.001f));
        // The voice can still have the settings of another sound. With these values, UpdateVoice replaces all of them.
        sentVolume = -1f;
        sentPitch = -1f;
        sentPosition = new(float.NaN);
        return true;
    }

    /// <summary>
    /// Takes the voice of the quietest sound when all voices are in use and this sound is clearly louder. The time of the quieter sound
    /// goes on, and it is heard again when a voice is free.
    /// </summary>
    bool TryTakeFromQuieterSound()
    {
        SoundInstance? quietest = null;
        // The other sound must be at most half as loud. With a smaller difference, two sounds would keep taking the voice from each other.
        var lowestLoudness = loudness / 2f;
        foreach (var other in Sound.Playing)
        {
            // A long sound keeps its voice, because its stream could not continue at the right position later.
            var canGiveVoice = other.voice != 0 && other.stream is null;
            if (!canGiveVoice || other.loudness >= lowestLoudness) continue;
            quietest = other;
            lowestLoudness = other.loudness;
        }
        quietest?.ReleaseVoice();
        return quietest is not null && Sound.Device.TryTake(out voice);
    }

    /// <summary>Sends changed values to the voice, and starts it if it is new.</summary>
    void UpdateVoice(float volume, float speed)
    {
        // TryStartVoice sets sentVolume to -1 for a new voice.
        var isNew = sentVolume < 0f;
        if (sentVolume != volume)
        {
            sentVolume = volume;
            alSourcef(voice, Gain, sentVolume);
        }
        if (sentPitch != speed)
        {
            sentPitch = MathF.Max(speed, 0.01f);
            alSourcef(voice, Pitch, sentPitch);
        }
        var position = Event.Positional ? Position : Vector3.Zero;
        if (sentPosition != position)
        {
            sentPosition = position;
            // OpenAL uses a right-handed space and the engine a left-handed one, so z changes its sign.
            alSource3f(voice, OpenAl.Position, position.X, position.Y, -position.Z);
        }
        // A long sound has no decoded pieces yet when it is new, so this call has no effect on it. Refill starts it with the first piece.
        if (isNew) alSourcePlay(voice);
        else if (stream is not null) stream.Refill();
        // Losing the sound card stops all voices, so start a looping sound again.
        else if (loops && HasVoiceStopped) alSourcePlay(voice);
    }

    /// <summary>Makes the voice available to other sounds.</summary>
    void ReleaseVoice()
    {
        if (voice == 0) return;
        Sound.Device.Release(voice);
        voice = 0;
        stream?.Dispose();
        stream = null;
    }
}
