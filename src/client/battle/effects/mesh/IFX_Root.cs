namespace Trelm.Battle;

/// <summary>The top object of an effect, which controls all its parts together.</summary>
public interface IFX_Root
{
    void Play();
    void Pause();
    void Stop();
    void Restart();
}
