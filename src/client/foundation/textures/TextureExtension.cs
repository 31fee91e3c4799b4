namespace Trelm.Foundation;

/// <summary>Copies of textures and render textures, and a wide blur.</summary>
public static class TextureExtension
{
    static readonly int offset = ShaderProperty.Id("_Offset");

    /// <summary>A pooled copy of a part of the source, given in 0 to 1 of its size.</summary>
    public static Texture2D CopyTexture(Texture source, Rect rect, int width, int height, TextureFormat format)
    {
        Texture2D? copy = null;
        Texture2DPool.Instance.GetResource(ref copy, width, height, format, mipmap: false);
        copy.Wrap = TextureWrap.Clamp;
        CopyPart(source, rect, copy);
        return copy;
    }

    /// <summary>A pooled copy of the whole source in another size.</summary>
    public static Texture2D CopyTexture(Texture source, int width, int height, TextureFormat format) =>
        CopyTexture(source, new(0f, 0f, 1f, 1f), width, height, format);

    /// <summary>Fills a texture from another, whatever their sizes.</summary>
    public static void CopyTexture(Texture src, Texture2D dst) => CopyPart(src, new(0f, 0f, 1f, 1f), dst);

    /// <summary>Reads a render texture into a texture of its size.</summary>
    public static void CopyToTexture(RenderTexture rt, Texture2D tex)
    {
        var before = RenderTexture.Active;
        RenderTexture.Active = rt;
        tex.ReadPixels(0, 0, rt.Width, rt.Height);
        tex.Apply();
        RenderTexture.Active = before;
    }

    /// <summary>Blurs a render texture in place, down through ever smaller ones and up again.</summary>
    /// <param name="mat">Pass 0 takes the picture down a size, pass 1 up.</param>
    /// <param name="cb">Records the blur where given; run it in this frame, the smaller textures are gone after it.</param>
    public static void BlurTextureDual(RenderTexture rt, float pixelRadius, int iterCount, Material mat, CommandBuffer? cb)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(iterCount, 1);
        rt.Filter = TextureFilter.Bilinear;
        mat.SetFloat(offset, pixelRadius);

        var smaller = new RenderTexture[iterCount];
        var from = rt;
        for (var i = 0; i < iterCount; i++)
        {
            smaller[i] = new(Math.Max(from.Width / 2, 1), Math.Max(from.Height / 2, 1), 0, rt.Format);
            Blit(from, smaller[i], 0);
            from = smaller[i];
        }
        for (var i = iterCount - 2; i >= 0; i--) Blit(smaller[i + 1], smaller[i], 1);
        Blit(smaller[0], rt, 1);
        foreach (var texture in smaller) EngineObject.Destroy(texture);

        void Blit(RenderTexture source, RenderTexture target, int pass)
        {
            if (cb is null) Graphics.Blit(source, target, mat, pass);
            else cb.Blit(source, target, mat, pass);
        }
    }

    static void CopyPart(Texture source, Rect rect, Texture2D target)
    {
        var between = RenderTexture.GetTemporary(target.Width, target.Height);
        Graphics.Blit(source, between, rect.Size, new(rect.X, rect.Y));
        CopyToTexture(between, target);
        RenderTexture.ReleaseTemporary(between);
    }
}
