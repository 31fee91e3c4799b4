namespace Trelm.UI;

/// <summary>
/// A texture that contains many pictures, which are found by name.
/// This component belongs to a template object, and that object is the asset to load and release.
/// </summary>
public sealed class PictureAtlas : Component
{
    readonly Dictionary<string, AtlasEntry?> byName = [];
    int indexedCount;

    public Material? atlasMaterial;
    public float pixelSize = 1f;
    public bool premultipliedAlpha;
    public List<AtlasEntry> entries = [];

    public Texture? texture => atlasMaterial is { } material && material.IsAlive() ? material.MainTexture : null;

    /// <summary>Returns the picture of this name, or null if the atlas has none.</summary>
    public AtlasEntry? GetSprite(string name)
    {
        if (indexedCount != entries.Count)
        {
            indexedCount = entries.Count;
            byName.Clear();
            foreach (var sprite in entries) byName.TryAdd(sprite.name, sprite);
        }
        if (byName.TryGetValue(name, out var found) || name.Length == 0) return found;
        Log.Warning($"The atlas '{Name}' has no picture '{name}': it is left out.");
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
