using System.Diagnostics.CodeAnalysis;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Image effects on whole textures.</summary>
static class Pictures
{
    static readonly int blurSize = ShaderProperty.Id("_BlurSize");
    static readonly int otherTexture = ShaderProperty.Id("_Texture2");
    static readonly int blendFactor = ShaderProperty.Id("_LerpNum");

    static Material? blurMaterial, blendMaterial;

    /// <summary>
    /// Writes a blurred copy of a texture to a render target, which may be the same texture. Each round blurs over a greater distance. With
    /// 0 rounds the target stays unchanged.
    /// </summary>
    public static void Soften(Texture source, RenderTexture target, int rounds, float spread)
    {
        if (!TryPrepare(ref blurMaterial, "Trelm/UI/Gaussian Blur"))
        {
            Log.Error(" Do Not Find(Trelm / UI / Gaussian Blur)");
            Graphics.Blit(source, target);
            return;
        }
        // Each round has two passes, one for each direction. The last one writes to the target.
        var firstPassResult = RenderTexture.GetTemporary(target.Width, target.Height, depthBits: 0, target.Format);
        var roundResult = RenderTexture.GetTemporary(target.Width, target.Height, depthBits: 0, target.Format);
        for (var round = 0; round < rounds; round++)
        {
            var isFirstRound = round == 0;
            var isLastRound = round == rounds - 1;
            blurMaterial.SetFloat(blurSize, 1f + round * spread);
            Graphics.Blit(isFirstRound ? source : roundResult, firstPassResult, blurMaterial, pass: 0);
            Graphics.Blit(firstPassResult, isLastRound ? target : roundResult, blurMaterial, pass: 1);
        }
        RenderTexture.ReleaseTemporary(firstPassResult);
        RenderTexture.ReleaseTemporary(roundResult);
    }

    /// <summary>
    /// Draws a mixture of two textures. A factor of 0 shows only the source, and a factor of 1 only the other texture. Returns false and
    /// draws nothing when the shader is missing.
    /// </summary>
    public static bool Blend(Texture source, Texture other, float factor, RenderTexture? target)
    {
        if (!TryPrepare(ref blendMaterial, "Trelm/LerpTexture")) return false;
        blendMaterial.SetTexture(otherTexture, other);
        blendMaterial.SetFloat(blendFactor, factor);
        Graphics.Blit(source, target, blendMaterial);
        // Clear the reference, because the owner of the other texture may release it at any time.
        blendMaterial.SetTexture(otherTexture, null);
        return true;
    }

    /// <summary>Makes a render target completely transparent.</summary>
    public static void Empty(RenderTexture target)
    {
        var previousTarget = RenderTexture.Active;
        RenderTexture.Active = target;
        Graphics.Clear(Color.Clear);
        RenderTexture.Active = previousTarget;
    }

    /// <summary>
    /// Creates the material on first use, and again after a content update, which replaces the shaders. Returns false without the shader.
    /// </summary>
    static bool TryPrepare([NotNullWhen(true)] ref Material? material, string shaderName)
    {
        if (material?.Shader is not null) return true;
        var shader = KivuShaderLoader.LoadShader(shaderName);
        material = shader == null ? null : new(shader);
        return material is not null;
    }
}
