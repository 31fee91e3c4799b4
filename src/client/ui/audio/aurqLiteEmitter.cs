namespace Trelm.UI;

/// <summary>Plays a sound where its object is, while it is enabled.</summary>
public sealed class aurqLiteEmitter : Component
{
    public string path = "";

    SoundInstance? instance;

    protected override void OnEnabled()
    {
        if (path.Length > 0) instance = Sound.Play(path, Transform.Position);
    }

    protected override void OnLateFrame()
    {
        if (instance is { IsPlaying: true }) instance.Position = Transform.Position;
    }

    protected override void OnDisabled()
    {
        instance?.Stop();
        instance = null;
    }
}
