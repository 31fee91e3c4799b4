using System.Diagnostics.CodeAnalysis;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Image effects on whole textures.</summary>
static class Pictures
{
    static readonly int blurSize = ShaderProperty.Id("_BlurSize"), second = ShaderProperty.Id("_Texture2"), amount = ShaderProperty.Id("_LerpNum");

    static Material? blur, blend;

    /// <summary>
    /// Writes a blurred copy of a texture to a render target, which may be the same texture. Each round blurs over a greater distance. With
    /// 0 rounds the target stays unchanged.
    /// </summary>
    public static void Soften(Texture source, RenderTexture target, int rounds, float spread)
    {
        if (!Has(ref blur, "Trelm/UI/Gaussian Blur"))
        {
            Log.Error(" Do Not Find(Trelm / UI / Gaussian Blur)");
            Graphics.Blit(source, target);
            return;
        }
        var across = RenderTexture.GetTemporary(target.Width, target.Height, 0, target.Format);
        var between = RenderTexture.GetTemporary(target.Width, target.Height, 0, target.Format);
        for (var i = 0; i < rounds; i++)
        {
            blur.SetFloat(blurSize, 1f + i * spread);
            Graphics.Blit(i == 0 ? source : between, across, blur, 0);
            Graphics.Blit(across, i == rounds - 1 ? target : between, blur, 1);
        }
        RenderTexture.ReleaseTemporary(across);
        RenderTexture.ReleaseTemporary(between);
    }

    /// <summary>
    /// Draws a mixture of two textures; a factor of 1 shows only the other one. Returns false and draws nothing when the shader is missing.
    /// </summary>
    public static bool Blend(Texture source, Texture other, float factor, RenderTexture? target)
    {
        if (!Has(ref blend, "Trelm/LerpTexture")) return false;
        blend.SetTexture(second, other);
        blend.SetFloat(amount, factor);
        Graphics.Blit(source, target, blend);
        // Clear the reference, because the owner of the other texture may release it at any time.
        blend.SetTexture(second, null);
        return true;
    }

    /// <summary>Makes a render target completely transparent.</summary>
    public static void Empty(RenderTexture target)
    {
        var active = RenderTexture.Active;
        RenderTexture.Active = target;
        Graphics.Clear(Color.Clear);
        RenderTexture.Active = active;
    }

    /// <summary>
    /// Creates the material on first use, and again after a content update, which replaces the shaders. Returns false without the shader.
    /// </summary>
    static bool Has([NotNullWhen(true)] ref Material? material, string shader)
    {
        if (material?.Shader is not null) return true;
        var found = KivuShaderLoader.LoadShader(shader);
        material = found == null ? null : new(found);
        return material is not null;
    }
}
