using System.Diagnostics.CodeAnalysis;

namespace Trelm.Foundation;

/// <summary>
/// The pool of textures that the program fills itself. They are requested by size, format, and whether they have mipmaps.
/// </summary>
public sealed class Texture2DPool : ResourcePool<Texture2D, Texture2DPool.Param, Texture2DPool>
{
    /// <summary>
    /// Replaces a texture by one from the pool, unless it already has the requested properties. Returns true if it was replaced.
    /// </summary>
    public bool GetResource([NotNull] ref Texture2D? tex, int w, int h, TextureFormat format, bool mipmap) =>
        GetResource(ref tex, new(w, h, format, mipmap));

    protected override bool Check(Texture2D? candidate, Param arg) => candidate != null
        && new Param(candidate.Width, candidate.Height, candidate.Format, candidate.HasMips) == arg;

    protected override Texture2D Create(Param arg)
    {
        Texture2D texture = new(arg.width, arg.height, arg.format, arg.mipmap) { Name = $"Pooled_Texture2D_{resourceID}" };
        texture.Apply();
        return texture;
    }

    /// <summary>The properties of a requested texture.</summary>
    public readonly record struct Param(int width, int height, TextureFormat format, bool mipmap);
}
