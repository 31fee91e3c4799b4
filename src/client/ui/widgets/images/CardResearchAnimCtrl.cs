namespace Trelm.UI;

/// <summary>Fades the image on its object from dark to bright, by one step in each frame that draws the image.</summary>
public sealed class CardResearchAnimCtrl : Component
{
    /// <summary>Allows for rounding errors when many small steps are added up.</summary>
    const float Tolerance = 0.0001f;

    static readonly int lerpSwitch = ShaderProperty.Id("_LerpSwitch");

    /// <summary>The change in each drawn frame, and the values of the shader's blend parameter for the dark and the bright image.</summary>
    [Exposed] public float m_speed = 0.2f, darkValue = 1f, brightValue;

    float curProgress;
    bool isPlaying, toSetDark;
    Texture? cacheTexture;

    /// <summary>Draws the image with another texture instead of its own, or with its own again when the texture is null.</summary>
    [Exposed] public void SetTexture(Texture? texture) => cacheTexture = texture;

    [Exposed] public void PlayToBright() => isPlaying = true;
    [Exposed]
    public void SetToDark()
    {
        isPlaying = false;
        toSetDark = true;
    }

    protected override void OnCreated()
    {
        if (Get<UIImage>() is { } image) image.onDraw += Paint;
    }

    void Paint(Material material)
    {
        if (isPlaying)
        {
            curProgress -= m_speed;
            material.SetFloat(lerpSwitch, curProgress);
            isPlaying = curProgress > brightValue + Tolerance;
        }
        else if (toSetDark)
        {
            curProgress = 1f;
            toSetDark = false;
            material.SetFloat(lerpSwitch, darkValue);
        }
        if (cacheTexture.IsAlive()) material.MainTexture = cacheTexture;
    }
}
