using Trelm.UI;

namespace Trelm.Tools;

/// <summary>Tells a sprite's shader where the sprite lies in its atlas, so that it can work with the sprite's own coordinates.</summary>
public sealed class UITest : Component
{
    static readonly ShaderProperty widthRate = "_WidthRate", heightRate = "_HeightRate", xOffset = "_XOffset", yOffset = "_YOffset", rangeProperty = "_Range";

    AtlasPicture? s;
    Material? mat;
    float wr, hr, offx, offy;

    public float range;

    protected override void OnCreated()
    {
        s = Get<AtlasPicture>();
        if (s?.GetAtlasSprite() is not { } sprite || s.atlas?.texture is not { } texture) return;
        (wr, offx) = ((float)sprite.width / texture.Width, (float)sprite.x / texture.Width);
        (hr, offy) = ((float)sprite.height / texture.Height, (float)(sprite.y + sprite.height) / texture.Height);
        s.onDraw = Take;
    }

    protected override void OnFrame()
    {
        if (mat != null) mat.SetFloat(rangeProperty, range);
    }

    /// <summary>The material that is drawn is a copy of the atlas's, and changes when widgets come and go.</summary>
    void Take(Material drawn)
    {
        if (ReferenceEquals(drawn, mat)) return;
        mat = drawn;
        mat.SetFloat(widthRate, wr);
        mat.SetFloat(heightRate, hr);
        mat.SetFloat(xOffset, offx);
        mat.SetFloat(yOffset, offy);
        mat.SetFloat(rangeProperty, range);
    }
}
