namespace Trelm.UI;

/// <summary>Brings other background music when something happens to its object.</summary>
public abstract class MusicChange : Component
{
    public string musicEvtPath = "";

    /// <summary>Begins anew what already plays.</summary>
    public bool ResetMusicWhilePlayingSame;

    MusicPlayer? musicPlayer;

    protected void PlayMusic()
    {
        if (!musicPlayer.IsAlive()) musicPlayer = AudioManager.Instance?.MusicPlayer;
        if (musicPlayer == null || musicEvtPath.Length == 0) return;
        if (!ResetMusicWhilePlayingSame && musicPlayer.Event == musicEvtPath && musicPlayer.IsPlaying()) return;
        musicPlayer.SwitchMusic(musicEvtPath);
    }

    protected void StopMusic()
    {
        if (!musicPlayer.IsAlive()) musicPlayer = Scenes.Find<ScreenRoot>()?.Get<MusicPlayer>();
        if (musicPlayer.IsAlive()) musicPlayer.Stop(false);
    }
}
