namespace Trelm.Battle;

/// <summary>Controls all parts of an effect together.</summary>
public interface IFX_Root
{
    void Play();
    void Pause();
    void Stop();
    void Restart();
}
