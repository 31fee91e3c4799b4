namespace Trelm.UI;

/// <summary>Starts and stops the background music at selected events of its object, for example when the object is enabled.</summary>
public sealed class UIEnableMusicController : MusicChange
{
    /// <summary>Events of the object that can start or stop the music.</summary>
    public enum MusicPlayerEvent { None, Enable, Disable, Start, Destroy }

    public MusicPlayerEvent PlayEvent, StopEvent;

    public void Play() => PlayMusic();
    public void Stop() => StopMusic();

    /// <summary>Called at an event of the object: starts or stops the music if the event is selected for this.</summary>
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
