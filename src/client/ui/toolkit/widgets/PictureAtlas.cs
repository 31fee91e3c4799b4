namespace Trelm.UI;

/// <summary>Many pictures in one texture, found by name. It sits on a template object: that object is the asset which is held and released.</summary>
public sealed class PictureAtlas : Component
{
    readonly Dictionary<string, AtlasEntry?> byName = [];
    int indexed;

    public Material? atlasMaterial;
    public float pixelSize = 1f;
    public bool premultipliedAlpha;
    public List<AtlasEntry> entries = [];

    public Texture? texture => atlasMaterial is { } material && material.IsAlive() ? material.MainTexture : null;

    /// <summary>Null for a name that the atlas lacks.</summary>
    public AtlasEntry? GetSprite(string name)
    {
        if (indexed != entries.Count)
        {
            indexed = entries.Count;
            byName.Clear();
            foreach (var sprite in entries) byName.TryAdd(sprite.name, sprite);
        }
        if (byName.TryGetValue(name, out var found) || name.Length == 0) return found;
        Log.Warning($"The atlas '{Name}' has no picture '{name}': it is left out.");
        return byName[name] = null;
    }

    /// <summary>The names that begin so, in their ordinal order: the pictures of a flip-book.</summary>
    public void GetNames(string prefix, List<string> names)
    {
        names.Clear();
        foreach (var entry in entries)
            if (entry.name.StartsWith(prefix, StringComparison.Ordinal)) names.Add(entry.name);
        names.Sort(StringComparer.Ordinal);
    }
}
