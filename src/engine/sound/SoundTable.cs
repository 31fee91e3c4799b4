namespace Trelm.Engine;

/// <summary>The list of all sounds of the content, which are found by their paths.</summary>
public sealed class SoundTable : EngineObject
{
    /// <summary>The sounds by path, or null before the first search.</summary>
    Dictionary<string, SoundEvent>? byPath;

    [Serialised] public List<SoundEvent> Events { get; set; } = [];

    /// <summary>Returns the sound with this path, or null when there is none. Upper and lower case are equal.</summary>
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
