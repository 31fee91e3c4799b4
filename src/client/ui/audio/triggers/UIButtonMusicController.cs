namespace Trelm.UI;

/// <summary>Changes the music when its object is clicked.</summary>
public sealed class UIButtonMusicController : MusicChange
{
    public void OnClick() => PlayMusic();
}
