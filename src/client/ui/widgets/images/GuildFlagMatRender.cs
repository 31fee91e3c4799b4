namespace Trelm.UI;

/// <summary>Gives the flag on its object a guild's emblem and colours.</summary>
public sealed class GuildFlagMatRender : Component
{
    static readonly int emblemColor = ShaderProperty.Id("_Color1"), clothColor = ShaderProperty.Id("_Color2"), emblem = ShaderProperty.Id("_MaskTex");

    Color cacheColorMid = Color.White, cacheColorBg = Color.White;
    Texture? cacheTexture;

    /// <summary>For scripts that set values of their own.</summary>
    [Exposed] public static PropertyBlock cachedMatProperty { get; } = new();

    /// <summary>Nothing leaves the emblem as it is.</summary>
    [Exposed] public void SetMatMaskTexture(Texture? texture) => cacheTexture = texture.IsAlive() ? texture : cacheTexture;

    /// <summary>White is no colour: with one of the two, the material keeps its own.</summary>
    [Exposed] public void SetMatMaskTextureColor(Color mid, Color background) => (cacheColorMid, cacheColorBg) = (mid, background);

    protected override void OnCreated()
    {
        if (Get<UIImage>() is { } image) image.onDraw += Paint;
    }

    void Paint(Material material)
    {
        if (cacheColorMid != Color.White && cacheColorBg != Color.White)
        {
            material.SetColor(emblemColor, cacheColorMid);
            material.SetColor(clothColor, cacheColorBg);
        }
        if (cacheTexture.IsAlive()) material.SetTexture(emblem, cacheTexture);
    }
}
