namespace Trelm.UI;

/// <summary>Copies <see cref="mfillAmount"/>, which animation clips change, to the image of its object in every frame.</summary>
public sealed class UIImageAnimatedFillAmount : Component
{
    /// <summary>The fill amount of the image, from 0 to 1.</summary>
    [Exposed] public float mfillAmount = 1f;

    UIImage? mSprite;

    protected override void OnEnabled()
    {
        mSprite = Get<UIImage>();
        OnLateFrame();
    }

    protected override void OnLateFrame()
    {
        if (mSprite.IsAlive()) mSprite.fillAmount = mfillAmount;
    }
}
