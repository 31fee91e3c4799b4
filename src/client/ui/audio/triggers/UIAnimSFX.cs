namespace Trelm.UI;

/// <summary>Plays the sounds that a clip of its object asks for.</summary>
public sealed class UIAnimSFX : Component
{
    /// <summary>Called by clips, with the path of the sound.</summary>
    public void PlayOneShot(string evt)
    {
        if (evt.Length > 0) AudioManager.Instance?.PlayOneShot(evt);
    }
}
