namespace Trelm.UI;

/// <summary>
/// Fades the image on its object from dark to bright. The shader of the image blends between the two, and each drawn frame changes the
/// blend value by one step.
/// </summary>
public sealed class CardResearchAnimCtrl : Component
{
    /// <summary>The fade ends this close to <see cref="brightValue"/>, which it may not reach exactly because of rounding errors.</summary>
    const float Tolerance = 0.0001f;

    static readonly int lerpSwitch = ShaderProperty.Id("_LerpSwitch");

    /// <summary>How much the blend value decreases in each drawn frame.</summary>
    [Exposed] public float m_speed = 0.2f;

    /// <summary>The blend values at which the image is dark and bright. The bright one is the lower one.</summary>
    [Exposed] public float darkValue = 1f, brightValue;

    /// <summary>The blend value of the fade, which decreases from 1 (dark) to <see cref="brightValue"/>.</summary>
    float curProgress;
    bool isPlaying;

    /// <summary>True when the next drawn frame has to make the image dark.</summary>
    bool toSetDark;

    /// <summary>The texture to draw instead of the image's own, or null.</summary>
    Texture? cacheTexture;

    /// <summary>Draws the image with another texture instead of its own, or with its own again when the texture is null.</summary>
    [Exposed] public void SetTexture(Texture? texture) => cacheTexture = texture;

    /// <summary>Starts the fade from dark to bright. The image has to be dark, which is what <see cref="SetToDark"/> is for.</summary>
    [Exposed] public void PlayToBright() => isPlaying = true;

    /// <summary>Stops the fade, and makes the image dark when it is drawn next.</summary>
    [Exposed]
    public void SetToDark()
    {
        isPlaying = false;
        toSetDark = true;
    }

    protected override void OnCreated()
    {
        if (Get<UIImage>() is { } image) image.onDraw += UpdateMaterial;
    }

    /// <summary>
    /// Sets the blend value and the texture in the material of the image, before each drawn frame. A running fade makes the image brighter
    /// by one step. If no fade is running, the image becomes dark if <see cref="SetToDark"/> was called.
    /// </summary>
    void UpdateMaterial(Material material)
    {
        if (isPlaying)
        {
            // The lower the blend value, the brighter the image.
            curProgress -= m_speed;
            material.SetFloat(lerpSwitch, curProgress);
            isPlaying = curProgress > brightValue + Tolerance;
        }
        else if (toSetDark)
        {
            // The fade will count down from 1. Until then, the image has darkValue, which is also 1 by default.
            curProgress = 1f;
            toSetDark = false;
            material.SetFloat(lerpSwitch, darkValue);
        }
        // The batch sets the image's own texture before each drawn frame. So replace it every time, if SetTexture has chosen another one.
        if (cacheTexture.IsAlive()) material.MainTexture = cacheTexture;
    }
}
