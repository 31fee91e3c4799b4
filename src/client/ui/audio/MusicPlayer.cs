namespace Trelm.UI;

/// <summary>Plays the background music, one piece at a time.</summary>
[Exposed]
public sealed class MusicPlayer : Component
{
    /// <summary>A parameter of the sound event, set each time before the music starts.</summary>
    public sealed class Param
    {
        public string Name = "";
        public float Value;
    }

    /// <summary>Path of the sound event to play.</summary>
    public string Event = "";

    /// <summary>Event of this component's object at which the music starts. Events for collisions and triggers have no effect.</summary>
    public EmitterGameEvent PlayEvent;

    /// <summary>Event of this component's object at which the music stops. Events for collisions and triggers have no effect.</summary>
    public EmitterGameEvent StopEvent;

    /// <summary>True to fade the music out when it is stopped.</summary>
    public bool AllowFadeout = true;

    /// <summary>True to play the music only once.</summary>
    public bool TriggerOnce;

    /// <summary>True to load the sound when this component starts, before the sound is played for the first time.</summary>
    public bool Preload;

    [NotExposed] public List<Param> Params = [];

    /// <summary>True after the music was played for the first time.</summary>
    bool hasTriggered;

    /// <summary>True when the game is being closed. The music does not react to the destruction of its object then.</summary>
    bool isQuitting;

    /// <summary>The sound event that was played last.</summary>
    [NotExposed] public SoundEvent? EventDescription { get; private set; }

    /// <summary>The playing sound, or null after <see cref="Stop"/>, although the sound may still be fading out.</summary>
    [NotExposed] public SoundInstance? EventInstance { get; private set; }

    /// <summary>Plays the music in <see cref="Event"/>. If the same loop is playing already, starts it again.</summary>
    public void Play()
    {
        if (TriggerOnce && hasTriggered || Event.Length == 0) return;
        // Find the sound again each time, because an update of the content may have replaced it.
        Lookup();
        if (EventDescription is null) return;
        if (EventInstance?.Event != EventDescription)
        {
            // Stop the other music that is playing, if any, but keep the EventDescription, which is the sound to play now.
            Stop(forget: false);
        }
        else if (!EventDescription.Loop)
        {
            // A sound that is no loop ends by itself. Let it play on, and start a new instance beside it.
            EventInstance = null;
        }
        EventInstance ??= EventDescription.Create();
        foreach (var param in Params) EventInstance.SetParameter(param.Name, param.Value);
        EventInstance.Start();
        hasTriggered = true;
    }

    /// <summary>Stops the music. The next call of <see cref="Play"/> creates a new <see cref="EventInstance"/>.</summary>
    /// <param name="forget">True to clear <see cref="EventDescription"/> as well.</param>
    public void Stop(bool forget)
    {
        EventInstance?.Stop(AllowFadeout);
        EventInstance = null;
        if (forget) EventDescription = null;
    }

    /// <summary>Stops the music and plays another one.</summary>
    public void SwitchMusic(string? path)
    {
        if (string.IsNullOrEmpty(path)) return;
        Stop(forget: false);
        Event = path;
        Play();
    }

    public void SetParameter(string name, float value) => EventInstance?.SetParameter(name, value);

    public bool IsPlaying() => EventInstance is { IsPlaying: true };

    /// <summary>Called at an event of this component's object: starts or stops the music if the event is selected for this.</summary>
    public void HandleGameEvent(EmitterGameEvent gameEvent)
    {
        if (PlayEvent == gameEvent) Play();
        if (StopEvent == gameEvent) Stop(forget: false);
    }

    /// <summary>Finds the sound event whose path is in <see cref="Event"/>.</summary>
    public void Lookup()
    {
        EventDescription = Sound.Find(Event);
        if (EventDescription is null) Log.Error($"No music is named '{Event}'.");
    }

    /// <summary>Loads the sound in advance, if this is set, and plays it, if it should start with the object.</summary>
    protected override void OnStarted()
    {
        if (Preload && Event.Length > 0)
        {
            Lookup();
            EventDescription?.Load();
        }
        HandleGameEvent(EmitterGameEvent.ObjectStart);
    }

    protected override void OnEnabled() => HandleGameEvent(EmitterGameEvent.ObjectEnable);
    protected override void OnDisabled() => HandleGameEvent(EmitterGameEvent.ObjectDisable);
    protected override void OnAppQuit() => isQuitting = true;

    protected override void OnDestroyed()
    {
        if (!isQuitting) HandleGameEvent(EmitterGameEvent.ObjectDestroy);
    }
}
