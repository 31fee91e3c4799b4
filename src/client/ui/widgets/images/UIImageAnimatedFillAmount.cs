namespace Trelm.UI;

/// <summary>Carries a fill amount that clips animate to the image of its object.</summary>
public sealed class UIImageAnimatedFillAmount : Component
{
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
