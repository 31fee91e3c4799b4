namespace Trelm.Battle;

/// <summary>
/// An atlas, which is a large texture that contains many small ones. Copying textures into it is not implemented yet, so it is always
/// empty.
/// </summary>
public sealed class RenderAtlas
{
    const int Size = 4096;

    /// <summary>The result for a texture that is not in the atlas.</summary>
    static readonly Rect nowhere = new(-1f, -1f, -1f, -1f);

    /// <summary>The area of each texture in the atlas, in texture coordinates.</summary>
    readonly Rect[] textureUVs = [];
    readonly Dictionary<string, int> strToIndexMapping = [];
    Texture2D? atlas;

    /// <summary>Returns the texture of the atlas, which is created at the first call.</summary>
    public Texture2D GetTexture() => atlas ??= new(Size, Size);

    /// <summary>Returns the index of a texture in the atlas, or -1 when it is not there.</summary>
    public int GetTextureIndex(string path) => strToIndexMapping.GetValueOrDefault(path, -1);

    /// <summary>Returns the area of a texture in the atlas, in texture coordinates.</summary>
    public Rect GetUV(string path) => GetUV(GetTextureIndex(path));
    public Rect GetUV(int index) => index >= 0 && index < textureUVs.Length ? textureUVs[index] : nowhere;

    /// <summary>Does nothing yet.</summary>
    public void PackTextures(IReadOnlyList<string> paths) { }
}
