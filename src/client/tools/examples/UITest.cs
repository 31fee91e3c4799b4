using Trelm.UI;

namespace Trelm.Tools;

/// <summary>
/// Passes the position and size of a sprite within its atlas to the sprite's shader. The shader can then compute coordinates that are
/// relative to the sprite.
/// </summary>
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

    /// <summary>
    /// Sets the shader's values in every frame, because the material is created again whenever widgets are added or removed.
    /// </summary>
    void Set(Material drawn)
    {
        drawn.SetFloat(widthRate, wr);
        drawn.SetFloat(heightRate, hr);
        drawn.SetFloat(xOffset, offx);
        drawn.SetFloat(yOffset, offy);
        drawn.SetFloat(rangeProperty, range);
    }
}
