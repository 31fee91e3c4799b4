namespace Trelm.UI;

/// <summary>Brightens the picture on its object step by step, one in each frame that draws it.</summary>
public sealed class CardResearchAnimCtrl : Component
{
    /// <summary>Steps don't add up to a round sum.</summary>
    const float Tolerance = 0.0001f;

    static readonly int lerpSwitch = ShaderProperty.Id("_LerpSwitch");

    [Exposed] public float m_speed = 0.2f, darkValue = 1f, brightValue;

    float curProgress;
    bool isPlaying, toSetDark;
    Texture? cacheTexture;

    /// <summary>Takes the place of the widget's own texture.</summary>
    [Exposed] public void SetTexture(Texture? texture) => cacheTexture = texture;

    [Exposed] public void PlayToBright() => isPlaying = true;
    [Exposed] public void SetToDark() => (isPlaying, toSetDark) = (false, true);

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
            (curProgress, toSetDark) = (1f, false);
            material.SetFloat(lerpSwitch, darkValue);
        }
        if (cacheTexture.IsAlive()) material.MainTexture = cacheTexture;
    }
}
