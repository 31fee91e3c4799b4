namespace Trelm.UI;

/// <summary>Plays the sounds of the animation clips on its object.</summary>
public sealed class UIAnimSFX : Component
{
    /// <summary>Called by animation clips, with the path of the sound event.</summary>
    public void PlayOneShot(string evt)
    {
        if (evt.Length > 0) AudioManager.Instance?.PlayOneShot(evt);
    }
}
