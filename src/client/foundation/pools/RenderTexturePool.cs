using System.Diagnostics.CodeAnalysis;

namespace Trelm.Foundation;

/// <summary>The process's render textures, lent by size, format, depth and mip maps.</summary>
public sealed class RenderTexturePool : ResourcePool<RenderTexture, RenderTexturePool.Param, RenderTexturePool>
{
    /// <summary>Keeps the texture while it has these measures, else changes it for one that has; true where it changed.</summary>
    public bool GetResource([NotNull] ref RenderTexture? tex, int w, int h, TextureFormat format, int d, bool mipmap) =>
        GetResource(ref tex, new(w, h, d, format, mipmap));

    protected override bool Check(RenderTexture? candidate, Param arg) => candidate != null
        && new Param(candidate.Width, candidate.Height, candidate.DepthBits, candidate.Format, candidate.HasMips) == arg;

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

    /// <summary>What a render texture is asked for by; depth in bits.</summary>
    public readonly record struct Param(int width, int height, int depth, TextureFormat format, bool mipmap);
}
