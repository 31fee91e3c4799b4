namespace Trelm.Engine;

/// <summary>Plays a sound at the position of its object, and follows the object when it moves.</summary>
public sealed class SoundSource : Component
{
    SoundInstance? instance;

    [Serialised] public SoundEvent Sound { get; set; } = new();
    [Serialised] public bool PlayWhenEnabled { get; set; }

    /// <summary>Plays the sound from its beginning.</summary>
    public void Play()
    {
        instance ??= Sound.Create();
        instance.Position = Transform.Position;
        instance.Start();
    }

    public void Stop() => instance?.Stop();

    protected internal override void OnEnabled()
    {
        if (PlayWhenEnabled) Play();
    }

    protected internal override void OnLateFrame()
    {
        if (instance is { IsPlaying: true }) instance.Position = Transform.Position;
    }

    protected internal override void OnDisabled() => Stop();
}
