namespace Trelm.UI;

/// <summary>Draws the flag on its object with the emblem and the colours of a guild.</summary>
public sealed class GuildFlagMatRender : Component
{
    static readonly int emblemColor = ShaderProperty.Id("_Color1"), clothColor = ShaderProperty.Id("_Color2");
    static readonly int emblemTexture = ShaderProperty.Id("_MaskTex");

    /// <summary>Colours of the emblem and of the cloth. They are white until a script has set them.</summary>
    Color cacheColorMid = Color.White, cacheColorBg = Color.White;

    /// <summary>Texture of the emblem, or null for the one of the material.</summary>
    Texture? cacheTexture;

    /// <summary>A property block in which scripts can set shader values of their own. This class does not use it.</summary>
    [Exposed] public static PropertyBlock cachedMatProperty { get; } = new();

    /// <summary>Sets the texture of the emblem. Null keeps the current one.</summary>
    [Exposed]
    public void SetMatMaskTexture(Texture? texture)
    {
        if (texture.IsAlive()) cacheTexture = texture;
    }

    /// <summary>
    /// Sets the colours of the emblem and of the cloth. If one of them is white, the flag keeps both colours of its material.
    /// </summary>
    [Exposed]
    public void SetMatMaskTextureColor(Color mid, Color background)
    {
        cacheColorMid = mid;
        cacheColorBg = background;
    }

    protected override void OnCreated()
    {
        if (Get<UIImage>() is { } image) image.onDraw += UpdateMaterial;
    }

    /// <summary>Sets the colours and the emblem in the material. Called before each drawn frame of the flag.</summary>
    void UpdateMaterial(Material material)
    {
        // Until a script has set both colours, the flag keeps those of its material. White counts as not set.
        var areColorsSet = cacheColorMid != Color.White && cacheColorBg != Color.White;
        if (areColorsSet)
        {
            material.SetColor(emblemColor, cacheColorMid);
            material.SetColor(clothColor, cacheColorBg);
        }
        if (cacheTexture.IsAlive()) material.SetTexture(emblemTexture, cacheTexture);
    }
}
