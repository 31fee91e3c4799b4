namespace Trelm.UI;

/// <summary>
/// Plays a sound at the position of its object while the object is enabled, for example for an effect. The sound
/// starts again each time the object is enabled.
/// </summary>
public sealed class aurqLiteEmitter : Component
{
    public string path = "";

    SoundInstance? instance;

    /// <summary>Starts the sound at the position of the object.</summary>
    protected override void OnEnabled()
    {
        // When the table of sounds is not loaded, a missing sound is no error.
        if (path.Length == 0 || Sound.Table == null) return;
        var sound = Sound.Find(path);
        if (sound is null) Log.Error($"No sound is named '{path}'.");
        // An update of the content may have replaced the sound since the last time. A new instance is needed then.
        if (instance?.Event != sound) instance = sound?.Create();
        if (instance is null) return;
        instance.Position = Transform.Position;
        instance.Start();
    }

    protected override void OnLateFrame()
    {
        if (instance is { IsPlaying: true }) instance.Position = Transform.Position;
    }

    protected override void OnDisabled() => instance?.Stop();
}
