using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>Plays sounds, which are found by their path in the sound table of the content.</summary>
public static unsafe class Sound
{
    /// <summary>All sounds that play now, including those that cannot be heard.</summary>
    internal static readonly List<SoundInstance> Playing = [];

    /// <summary>The sound card, which is opened for the first sound.</summary>
    static readonly Lazy<SoundDevice> device = new(static () => new(IsSilent));

    /// <summary>Adds the update of all sounds to the game loop.</summary>
    static Sound()
    {
        // Sounds play in real time, even when the game time stands still or runs faster.
        GameLoop.Add(FramePhase.Sound, static () => Step(Clock.UnscaledDelta));
        // The next run of the game starts in silence.
        App.RunEnded += static () =>
        {
            StopAll();
            Table = null;
            Listener = null;
            ListenerPosition = default;
        };
    }

    /// <summary>True to mix the sounds without a sound card, for example in tests. Has to be set before the first sound.</summary>
    public static bool IsSilent { get; set; }

    /// <summary>The sounds that can be played by path.</summary>
    public static SoundTable? Table { get; set; }

    /// <summary>The object from whose position the sounds of the world are heard. While it is null, this is the main camera.</summary>
    public static Transform? Listener { get; set; }

    internal static SoundDevice Device => device.Value;

    /// <summary>Position in the world from which the sounds are heard.</summary>
    internal static Vector3 ListenerPosition { get; private set; }

    /// <summary>Opens the sound card in the background, so that the first sound does not have to wait for it.</summary>
    public static void Open() => Task.Run(static () => device.Value);

    /// <summary>Returns the sound with this path, or null when the table does not have it.</summary>
    public static SoundEvent? Find(string path) => Table == null ? null : Table.Find(path);

    /// <summary>
    /// Plays a sound once to its end. Logs an error and returns null when <see cref="Table"/> has no sound with this path.
    /// </summary>
    public static SoundInstance? Play(string path, Vector3 position = default)
    {
        if (Find(path) is not { } sound)
        {
            Log.Error($"There is no sound '{path}'.");
            return null;
        }
        var instance = new SoundInstance(sound, isOnce: true);
        instance.Position = position;
        instance.Start();
        return instance;
    }

    /// <summary>Ends all sounds at once, without fading them out.</summary>
    public static void StopAll()
    {
        foreach (var instance in Playing) instance.End();
        Playing.Clear();
    }

    /// <summary>Ends all sounds that play this clip, before the clip is destroyed.</summary>
    internal static void StopAll(SoundClip clip)
    {
        foreach (var instance in Playing)
            if (ReferenceEquals(instance.Event.Clip, clip)) instance.End();
    }

    /// <summary>Updates all sounds. Called in every frame with its length.</summary>
    static void Step(float seconds)
    {
        // Do not open the sound card as long as there was no sound.
        if (Playing.Count == 0 && !device.IsValueCreated) return;
        var mixer = Device;
        PlaceListener();
        for (var i = 0; i < Playing.Count; i++) Playing[i].Update(seconds);
        Playing.RemoveAll(static instance => !instance.IsPlaying);
        mixer.Step(seconds);
    }

    /// <summary>Tells OpenAL where the listener is, and in which direction it looks.</summary>
    static void PlaceListener()
    {
        var listener = Listener != null ? Listener : Camera.Main?.Transform;
        if (listener is null) return;
        ListenerPosition = listener.Position;
        Vector3 forward = listener.Forward, up = listener.Up;
        // OpenAL uses a right-handed space and the engine a left-handed one, so z changes its sign.
        alListener3f(OpenAl.Position, ListenerPosition.X, ListenerPosition.Y, -ListenerPosition.Z);
        var directions = stackalloc float[] { forward.X, forward.Y, -forward.Z, up.X, up.Y, -up.Z };
        alListenerfv(Orientation, directions);
    }
}
