namespace Trelm.UI;

/// <summary>
/// A texture that contains many pictures, which are found by name.
/// This component belongs to a template object, and that object is the asset to load and release.
/// </summary>
public sealed class PictureAtlas : Component
{
    /// <summary>The pictures by their names. Null means that a name was searched and does not exist.</summary>
    readonly Dictionary<string, AtlasEntry?> byName = [];

    /// <summary>Number of entries when <see cref="byName"/> was filled. It is filled again when the number has changed.</summary>
    int indexedCount;

    public Material? atlasMaterial;

    /// <summary>Size of one texture pixel in UI units.</summary>
    public float pixelSize = 1f;

    /// <summary>True when the colours of the texture are already multiplied with their alpha.</summary>
    public bool premultipliedAlpha;
    public List<AtlasEntry> entries = [];

    public Texture? texture => atlasMaterial is { } material && material.IsAlive() ? material.MainTexture : null;

    /// <summary>Returns the picture of this name, or null if the atlas has none. Logs a warning once for each missing name.</summary>
    public AtlasEntry? GetSprite(string name)
    {
        // Other code fills the list of entries, so index the names again when its length has changed.
        if (indexedCount != entries.Count)
        {
            indexedCount = entries.Count;
            byName.Clear();
            foreach (var sprite in entries) byName.TryAdd(sprite.name, sprite);
        }
        if (byName.TryGetValue(name, out var found) || name.Length == 0) return found;
        Log.Warning($"The atlas '{Name}' has no picture '{name}', so nothing is shown in its place.");
        // Remember the missing name, so that the warning is logged only once.
        byName[name] = null;
        return null;
    }

    /// <summary>Lists all names that start with the prefix, in ordinal order. An animation uses them as its frames.</summary>
    public void GetNames(string prefix, List<string> names)
    {
        names.Clear();
        foreach (var entry in entries)
            if (entry.name.StartsWith(prefix, StringComparison.Ordinal)) names.Add(entry.name);
        names.Sort(StringComparer.Ordinal);
    }
}
