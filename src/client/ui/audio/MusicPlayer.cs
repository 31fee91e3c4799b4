namespace Trelm.UI;

/// <summary>Plays the background music, one piece at a time.</summary>
[Exposed]
public sealed class MusicPlayer : Component
{
    /// <summary>Set before each play.</summary>
    public sealed class Param
    {
        public string Name = "";
        public float Value;
    }

    public string Event = "";

    /// <summary>Starts and stops with its object, too; collisions and triggers are not heard of.</summary>
    public EmitterGameEvent PlayEvent, StopEvent;

    public bool AllowFadeout = true, TriggerOnce;

    /// <summary>Reads the sound before it is first heard.</summary>
    public bool Preload;

    [NotExposed] public List<Param> Params = [];

    bool hasTriggered, isQuitting;

    /// <summary>Of what was played last.</summary>
    [NotExposed] public SoundEvent? EventDescription { get; private set; }

    /// <summary>Null once it was told to stop, though it may still fade.</summary>
    [NotExposed] public SoundInstance? EventInstance { get; private set; }

    public void Play()
    {
        if (TriggerOnce && hasTriggered || Event.Length == 0) return;
        // anew each time: the content may have been patched
        Lookup();
        if (EventDescription is null) return;
        if (EventInstance?.Event != EventDescription) Stop(false);
        // what ends by itself may do so beside the next
        else if (!EventDescription.Loop) EventInstance = null;
        EventInstance ??= EventDescription.Create();
        foreach (var param in Params) EventInstance.SetParameter(param.Name, param.Value);
        EventInstance.Start();
        hasTriggered = true;
    }

    /// <param name="forget">Lets go of the sound as well.</param>
    public void Stop(bool forget)
    {
        EventInstance?.Stop(AllowFadeout);
        EventInstance = null;
        if (forget) EventDescription = null;
    }

    public void SwitchMusic(string? path)
    {
        if (string.IsNullOrEmpty(path)) return;
        Stop(false);
        Event = path;
        Play();
    }

    public void SetParameter(string name, float value) => EventInstance?.SetParameter(name, value);

    public bool IsPlaying() => EventInstance is { IsPlaying: true };

    public void HandleGameEvent(EmitterGameEvent gameEvent)
    {
        if (PlayEvent == gameEvent) Play();
        if (StopEvent == gameEvent) Stop(false);
    }

    /// <summary>Finds the sound of <see cref="Event"/>.</summary>
    public void Lookup()
    {
        EventDescription = Sound.Find(Event);
        if (EventDescription is null) Log.Error($"No music is named '{Event}'.");
    }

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
