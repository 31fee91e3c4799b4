namespace Trelm.Battle;

/// <summary>The place of each texture in one large one. Nothing packs them yet, so that none has a place.</summary>
public sealed class RenderAtlas
{
    const int Size = 4096;
    static readonly Rect nowhere = new(-1f, -1f, -1f, -1f);

    readonly Rect[] textureUVs = [];
    readonly Dictionary<string, int> strToIndexMapping = [];
    Texture2D? atlas;

    /// <summary>Made when somebody asks for it.</summary>
    public Texture2D GetTexture() => atlas ??= new(Size, Size);

    /// <summary>-1 for one that isn't packed.</summary>
    public int GetTextureIndex(string path) => strToIndexMapping.GetValueOrDefault(path, -1);

    public Rect GetUV(string path) => GetUV(GetTextureIndex(path));
    public Rect GetUV(int index) => index >= 0 && index < textureUVs.Length ? textureUVs[index] : nowhere;

    public void PackTextures(IReadOnlyList<string> paths) { }
}
