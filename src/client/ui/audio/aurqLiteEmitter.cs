namespace Trelm.UI;

/// <summary>Sounds from where its object is while it is enabled, anew each time: effects carry it.</summary>
public sealed class aurqLiteEmitter : Component
{
    public string path = "";

    SoundInstance? instance;

    protected override void OnEnabled()
    {
        // without the game's sounds there is none to miss
        if (path.Length == 0 || Sound.Table == null) return;
        var sound = Sound.Find(path);
        if (sound is null) Log.Error($"No sound is named '{path}'.");
        // the content may have been patched since the last time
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
