namespace Trelm.Battle;

/// <summary>An atlas: one large texture that contains many small ones. Packing is not implemented yet, so it contains none.</summary>
public sealed class RenderAtlas
{
    const int Size = 4096;
    static readonly Rect nowhere = new(-1f, -1f, -1f, -1f);

    readonly Rect[] textureUVs = [];
    readonly Dictionary<string, int> strToIndexMapping = [];
    Texture2D? atlas;

    /// <summary>Returns the texture of the atlas, which is created at the first call.</summary>
    public Texture2D GetTexture() => atlas ??= new(Size, Size);

    /// <summary>Returns the index of a texture in the atlas, or -1 when it is not there.</summary>
    public int GetTextureIndex(string path) => strToIndexMapping.GetValueOrDefault(path, -1);

    public Rect GetUV(string path) => GetUV(GetTextureIndex(path));
    public Rect GetUV(int index) => index >= 0 && index < textureUVs.Length ? textureUVs[index] : nowhere;

    public void PackTextures(IReadOnlyList<string> paths) { }
}
