namespace Trelm.UI;

/// <summary>Plays the <see cref="SoundSource"/> of its object some seconds after the object was created.</summary>
public sealed class PlayAudioSourceOnAwakeWithDelay : Component
{
    /// <summary>Delay in seconds.</summary>
    public float m_delay;

    public void PlaySound() => Get<SoundSource>()?.Play();

    protected override void OnCreated() => After(m_delay, PlaySound);
}
