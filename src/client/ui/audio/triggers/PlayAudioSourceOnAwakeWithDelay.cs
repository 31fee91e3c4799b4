namespace Trelm.UI;

/// <summary>Plays the sound of its object some seconds after it has appeared.</summary>
public sealed class PlayAudioSourceOnAwakeWithDelay : Component
{
    public float m_delay;

    public void PlaySound() => Get<SoundSource>()?.Play();

    protected override void OnCreated() => After(m_delay, PlaySound);
}
