using System.Diagnostics.CodeAnalysis;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Works on whole pictures.</summary>
static class Pictures
{
    static readonly int blurSize = ShaderProperty.Id("_BlurSize"), second = ShaderProperty.Id("_Texture2"), amount = ShaderProperty.Id("_LerpNum");

    static Material? blur, blend;

    /// <summary>Blurs a picture on its way into a target; each round reaches further. With none the target keeps its picture. The two may be the same.</summary>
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

    /// <summary>Draws the source with so much of the other over it; false, and nothing drawn, without the shader.</summary>
    public static bool Blend(Texture source, Texture other, float factor, RenderTexture? target)
    {
        if (!Has(ref blend, "Trelm/LerpTexture")) return false;
        blend.SetTexture(second, other);
        blend.SetFloat(amount, factor);
        Graphics.Blit(source, target, blend);
        // who releases the other picture shall not find it held here
        blend.SetTexture(second, null);
        return true;
    }

    /// <summary>Leaves nothing in a target.</summary>
    public static void Empty(RenderTexture target)
    {
        var active = RenderTexture.Active;
        RenderTexture.Active = target;
        Graphics.Clear(Color.Clear);
        RenderTexture.Active = active;
    }

    /// <summary>A content update replaces the shaders within the run.</summary>
    static bool Has([NotNullWhen(true)] ref Material? material, string shader)
    {
        if (material?.Shader is not null) return true;
        var found = KivuShaderLoader.LoadShader(shader);
        material = found == null ? null : new(found);
        return material is not null;
    }
}
