namespace Trelm.Battle;

/// <summary>The top of an effect, from where all of it is played.</summary>
public interface IFX_Root
{
    void Play();
    void Pause();
    void Stop();
    void Restart();
}
