using System.Diagnostics.CodeAnalysis;

namespace Trelm.Foundation;

/// <summary>The pool of render textures. They are requested by size, format, depth, and whether they have mipmaps.</summary>
public sealed class RenderTexturePool : ResourcePool<RenderTexture, RenderTexturePool.Param, RenderTexturePool>
{
    /// <summary>Number of depth bits to request for a render texture without a depth buffer.</summary>
    public const int NoDepthBuffer = 0;

    /// <summary>
    /// Replaces a texture by one from the pool, unless it already has the requested properties. Returns true if it was replaced.
    /// </summary>
    public bool GetResource([NotNull] ref RenderTexture? tex, int w, int h, TextureFormat format, int d, bool mipmap) =>
        GetResource(ref tex, new(w, h, d, format, mipmap));

    protected override bool Check(RenderTexture? candidate, Param arg) => candidate != null
        && new Param(candidate.Width, candidate.Height, candidate.DepthBits, candidate.Format, candidate.HasMips) == arg;

    /// <summary>Creates a render texture with the requested properties.</summary>
    protected override RenderTexture Create(Param arg)
    {
        RenderTexture texture = new(arg.width, arg.height, arg.depth, arg.format, arg.mipmap)
        {
            Name = $"Pooled_RenderTexture_{resourceID}",
            AutoMips = arg.mipmap,
        };
        texture.Create();
        return texture;
    }

    /// <summary>The properties of a requested render texture. The depth is in bits.</summary>
    public readonly record struct Param(int width, int height, int depth, TextureFormat format, bool mipmap);
}
