namespace Trelm.UI;

/// <summary>Many pictures in one texture, found by name. It sits on a template object: that object is the asset which is held and released.</summary>
public sealed class UIAtlas : Component
{
    readonly Dictionary<string, UISpriteData?> byName = [];
    int indexed;

    public Material? spriteMaterial;
    public float pixelSize = 1f;
    public bool premultipliedAlpha;
    public List<UISpriteData> spriteList = [];

    public Texture? texture => spriteMaterial is { } material && material.IsAlive() ? material.MainTexture : null;

    /// <summary>Null for a name that the atlas lacks.</summary>
    public UISpriteData? GetSprite(string name)
    {
        if (indexed != spriteList.Count)
        {
            indexed = spriteList.Count;
            byName.Clear();
            foreach (var sprite in spriteList) byName.TryAdd(sprite.name, sprite);
        }
        if (byName.TryGetValue(name, out var found) || name.Length == 0) return found;
        Log.Warning($"The atlas '{Name}' has no picture '{name}': it is left out.");
        return byName[name] = null;
    }
}
