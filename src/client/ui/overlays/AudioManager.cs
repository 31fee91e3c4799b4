namespace Trelm.UI;

/// <summary>Plays sounds by the path of their event. The place of that manager in the game; it has no sounds yet and stays silent.</summary>
public sealed class AudioManager : Component
{
    const int None = -1;

    /// <summary>Null before its set-up.</summary>
    public static AudioManager? Instance { get; private set; }

    public void Setup() => Instance = this;

    /// <summary>Stops every sound and lets go of it.</summary>
    public void ClearAll() { }

    /// <summary>Starts a sound that has no place.</summary>
    /// <returns>The number by which it is stopped, -1 where the event does not exist.</returns>
    public int Play2D(string eventPath, bool loop, float volume) => None;

    protected override void OnDestroyed()
    {
        if (Instance == this) Instance = null;
    }
}
