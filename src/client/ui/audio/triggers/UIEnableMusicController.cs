namespace Trelm.UI;

/// <summary>Starts and stops the background music at selected events of its object, for example when the object is enabled.</summary>
public sealed class UIEnableMusicController : MusicChange
{
    public enum MusicPlayerEvent { None, Enable, Disable, Start, Destroy }

    public MusicPlayerEvent PlayEvent, StopEvent;

    public void Play() => PlayMusic();
    public void Stop() => StopMusic();

    public void HandleGameEvent(MusicPlayerEvent gameEvent)
    {
        if (PlayEvent == gameEvent) Play();
        if (StopEvent == gameEvent) Stop();
    }

    protected override void OnEnabled() => HandleGameEvent(MusicPlayerEvent.Enable);
    protected override void OnDisabled() => HandleGameEvent(MusicPlayerEvent.Disable);
    protected override void OnStarted() => HandleGameEvent(MusicPlayerEvent.Start);
    protected override void OnDestroyed() => HandleGameEvent(MusicPlayerEvent.Destroy);
}
