namespace Trelm.UI;

/// <summary>Plays a sound when its panel is shown.</summary>
public sealed class UIEnablePanelSFX : Component
{
    /// <summary>How often the sound plays.</summary>
    public enum PlayType
    {
        /// <summary>Plays only when no panel with this component was shown before in this run of the game.</summary>
        JustOnce,

        /// <summary>Plays each time the panel is shown.</summary>
        EveryTime,
    }

    const string Click = "event:/UI/UI_click_normal";

    /// <summary>True after any panel with this component was shown.</summary>
    static bool isPlayed;

    /// <summary>Path of the sound, or empty for the sound of a click.</summary>
    public string EventPath = "";

    public PlayType playType = PlayType.EveryTime;

    static UIEnablePanelSFX() => App.RunEnded += static () => isPlayed = false;

    /// <summary>
    /// Plays the sound. With <see cref="PlayType.JustOnce"/>, does nothing if a panel with this component was shown before.
    /// </summary>
    /// <param name="obj">Not used.</param>
    public void PlayOneShot(GameObject? obj)
    {
        if (playType == PlayType.JustOnce && isPlayed) return;
        AudioManager.Instance?.Play2D(EventPath.Length > 0 ? EventPath : Click, isLoop: false, volume: 1f);
    }

    public void switchToEveryTime() => playType = PlayType.EveryTime;
    public void switchToJustOnce() => playType = PlayType.JustOnce;

    protected override void OnEnabled()
    {
        PlayOneShot(Object);
        isPlayed = true;
    }
}
