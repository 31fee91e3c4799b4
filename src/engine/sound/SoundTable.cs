namespace Trelm.Engine;

/// <summary>The sounds that content offers by path.</summary>
public sealed class SoundTable : EngineObject
{
    Dictionary<string, SoundEvent>? byPath;

    [Serialised] public List<SoundEvent> Events { get; set; } = [];

    /// <summary>Null for a path that nothing is kept under.</summary>
    public SoundEvent? Find(string path)
    {
        if (byPath is null)
        {
            byPath = new(StringComparer.OrdinalIgnoreCase);
            foreach (var sound in Events) byPath[sound.Path] = sound;
        }
        return byPath.GetValueOrDefault(path);
    }
}
