using Trelm.UI;

namespace Trelm.Tools;

/// <summary>Tells a sprite's shader where the sprite lies in its atlas, so that it can work with the sprite's own coordinates.</summary>
public sealed class UITest : Component
{
    static readonly ShaderProperty widthRate = "_WidthRate", heightRate = "_HeightRate", xOffset = "_XOffset", yOffset = "_YOffset", rangeProperty = "_Range";

    float wr, hr, offx, offy;

    public float range;

    protected override void OnCreated()
    {
        if (Get<AtlasPicture>() is not { } s || s.GetAtlasSprite() is not { } sprite || s.atlas?.texture is not { } texture) return;
        (wr, offx) = ((float)sprite.width / texture.Width, (float)sprite.x / texture.Width);
        (hr, offy) = ((float)sprite.height / texture.Height, (float)(sprite.y + sprite.height) / texture.Height);
        s.onDraw = Set;
    }

    /// <summary>Once a frame: the material begins anew whenever widgets come and go.</summary>
    void Set(Material drawn)
    {
        drawn.SetFloat(widthRate, wr);
        drawn.SetFloat(heightRate, hr);
        drawn.SetFloat(xOffset, offx);
        drawn.SetFloat(yOffset, offy);
        drawn.SetFloat(rangeProperty, range);
    }
}
