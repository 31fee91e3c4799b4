namespace Trelm.UI;

/// <summary>Changes the background music when its object is clicked.</summary>
public sealed class UIButtonMusicController : MusicChange
{
    public void OnClick() => PlayMusic();
}
