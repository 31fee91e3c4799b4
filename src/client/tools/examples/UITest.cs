using Trelm.UI;

namespace Trelm.Tools;

/// <summary>
/// Passes the position and size of a sprite within its atlas to the sprite's shader. The shader can then compute coordinates that are
/// relative to the sprite.
/// </summary>
public sealed class UITest : Component
{
    static readonly ShaderProperty widthRate = "_WidthRate", heightRate = "_HeightRate";
    static readonly ShaderProperty xOffset = "_XOffset", yOffset = "_YOffset";
    static readonly ShaderProperty rangeProperty = "_Range";

    /// <summary>Width of the sprite, as a fraction of the texture's width.</summary>
    float wr;

    /// <summary>Height of the sprite, as a fraction of the texture's height.</summary>
    float hr;

    /// <summary>Left edge of the sprite, as a fraction of the texture's width.</summary>
    float offx;

    /// <summary>Bottom edge of the sprite, measured from the top as a fraction of the texture's height.</summary>
    float offy;

    /// <summary>A number for the shader. Other components change it to animate the sprite.</summary>
    public float range;

    /// <summary>Computes where the sprite lies in its atlas, as the shader needs it.</summary>
    protected override void OnCreated()
    {
        if (Get<AtlasPicture>() is not { } picture) return;
        if (picture.GetAtlasSprite() is not { } sprite) return;
        if (picture.atlas?.texture is not { } texture) return;
        wr = (float)sprite.width / texture.Width;
        hr = (float)sprite.height / texture.Height;
        offx = (float)sprite.x / texture.Width;
        // The shader needs the bottom edge. The atlas counts y from the top, so this edge is at y + height.
        offy = (float)(sprite.y + sprite.height) / texture.Height;
        picture.onDraw = SetShaderValues;
    }

    /// <summary>
    /// Sets the shader's values in every frame, because the material is created again whenever widgets are added or removed.
    /// </summary>
    void SetShaderValues(Material material)
    {
        material.SetFloat(widthRate, wr);
        material.SetFloat(heightRate, hr);
        material.SetFloat(xOffset, offx);
        material.SetFloat(yOffset, offy);
        material.SetFloat(rangeProperty, range);
    }
}
