namespace Trelm.UI;

/// <summary>Base of the components that change the background music when something happens to their object.</summary>
public abstract class MusicChange : Component
{
    /// <summary>Path of the music's sound event.</summary>
    public string musicEvtPath = "";

    /// <summary>True to start the music from the beginning even when the same music is already playing.</summary>
    public bool ResetMusicWhilePlayingSame;

    MusicPlayer? musicPlayer;

    /// <summary>Switches the background music to that of this component.</summary>
    protected void PlayMusic()
    {
        if (!musicPlayer.IsAlive()) musicPlayer = AudioManager.Instance?.MusicPlayer;
        if (musicPlayer == null || musicEvtPath.Length == 0) return;
        var isAlreadyPlaying = musicPlayer.Event == musicEvtPath && musicPlayer.IsPlaying();
        if (isAlreadyPlaying && !ResetMusicWhilePlayingSame) return;
        musicPlayer.SwitchMusic(musicEvtPath);
    }

    /// <summary>Stops the background music, whichever is playing.</summary>
    protected void StopMusic()
    {
        if (!musicPlayer.IsAlive()) musicPlayer = Scenes.Find<ScreenRoot>()?.Get<MusicPlayer>();
        if (musicPlayer.IsAlive()) musicPlayer.Stop(forget: false);
    }
}
