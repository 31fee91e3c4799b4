namespace Trelm.UI;

/// <summary>Sounds when its panel comes up.</summary>
public sealed class UIEnablePanelSFX : Component
{
    public enum PlayType
    {
        /// <summary>Only as the first of all panels in the run.</summary>
        JustOnce,
        EveryTime,
    }

    const string Click = "event:/UI/UI_click_normal";

    static bool isPlayed;

    /// <summary>Empty for a click.</summary>
    public string EventPath = "";

    public PlayType playType = PlayType.EveryTime;

    static UIEnablePanelSFX() => App.RunEnded += static () => isPlayed = false;

    public void PlayOneShot(GameObject? obj)
    {
        if (playType == PlayType.JustOnce && isPlayed) return;
        AudioManager.Instance?.Play2D(EventPath.Length > 0 ? EventPath : Click, false, 1f);
    }

    public void switchToEveryTime() => playType = PlayType.EveryTime;
    public void switchToJustOnce() => playType = PlayType.JustOnce;

    protected override void OnEnabled()
    {
        PlayOneShot(Object);
        isPlayed = true;
    }
}
