namespace Trelm.Foundation;

/// <summary>Copies and blurs textures.</summary>
public static class TextureExtension
{
    /// <summary>Pass of the blur material that scales a picture down.</summary>
    const int ScaleDownPass = 0;

    /// <summary>Pass of the blur material that scales a picture up.</summary>
    const int ScaleUpPass = 1;

    static readonly int offset = ShaderProperty.Id("_Offset");

    /// <summary>Returns a pooled copy of a part of a texture. The rectangle is in fractions of the texture's size, from 0 to 1.</summary>
    public static Texture2D CopyTexture(Texture source, Rect rect, int width, int height, TextureFormat format)
    {
        Texture2D? copy = null;
        Texture2DPool.Instance.GetResource(ref copy, width, height, format, mipmap: false);
        copy.Wrap = TextureWrap.Clamp;
        CopyPart(source, rect, copy);
        return copy;
    }

    /// <summary>Returns a pooled copy of a whole texture in another size.</summary>
    public static Texture2D CopyTexture(Texture source, int width, int height, TextureFormat format) =>
        CopyTexture(source, new(0f, 0f, 1f, 1f), width, height, format);

    /// <summary>Copies a texture into another one, and scales it if their sizes differ.</summary>
    public static void CopyTexture(Texture src, Texture2D dst) => CopyPart(src, new(0f, 0f, 1f, 1f), dst);

    /// <summary>Copies a render texture into a texture of the same size.</summary>
    public static void CopyToTexture(RenderTexture rt, Texture2D tex)
    {
        var before = RenderTexture.Active;
        RenderTexture.Active = rt;
        tex.ReadPixels(0, 0, rt.Width, rt.Height);
        tex.Apply();
        RenderTexture.Active = before;
    }

    /// <summary>Blurs a render texture. It is scaled down in several steps, and then up again.</summary>
    /// <param name="mat">Material whose pass 0 scales a picture down, and whose pass 1 scales it up.</param>
    /// <param name="cb">
    /// Records the commands instead of running them at once. Run them in this frame, because the smaller textures are destroyed at its end.
    /// </param>
    public static void BlurTextureDual(RenderTexture rt, float pixelRadius, int iterCount, Material mat, CommandBuffer? cb)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(iterCount, 1);
        rt.Filter = TextureFilter.Bilinear;
        mat.SetFloat(offset, pixelRadius);

        var smallerTextures = new RenderTexture[iterCount];
        var larger = rt;
        for (var i = 0; i < iterCount; i++)
        {
            var width = Math.Max(larger.Width / 2, 1);
            var height = Math.Max(larger.Height / 2, 1);
            smallerTextures[i] = new(width, height, 0, rt.Format);
            Blit(larger, smallerTextures[i], ScaleDownPass);
            larger = smallerTextures[i];
        }
        // Scale up from texture to texture. The last step writes to the original one.
        for (var i = iterCount - 2; i >= 0; i--) Blit(smallerTextures[i + 1], smallerTextures[i], ScaleUpPass);
        Blit(smallerTextures[0], rt, ScaleUpPass);
        foreach (var texture in smallerTextures) EngineObject.Destroy(texture);

        void Blit(RenderTexture source, RenderTexture target, int pass)
        {
            if (cb is null) Graphics.Blit(source, target, mat, pass);
            else cb.Blit(source, target, mat, pass);
        }
    }

    /// <summary>Copies a part of a texture into another one, and scales it to the size of the target.</summary>
    static void CopyPart(Texture source, Rect rect, Texture2D target)
    {
        // Drawing can scale the part, but needs a render texture as its target.
        var scaled = RenderTexture.GetTemporary(target.Width, target.Height);
        Graphics.Blit(source, scaled, rect.Size, new(rect.X, rect.Y));
        CopyToTexture(scaled, target);
        RenderTexture.ReleaseTemporary(scaled);
    }
}
