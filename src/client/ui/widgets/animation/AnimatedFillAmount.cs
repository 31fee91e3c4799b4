namespace Trelm.UI;

/// <summary>Carries a fill amount that clips animate to the sprite of its object.</summary>
public sealed class AnimatedFillAmount : Component
{
    [Exposed] public float mfillAmount = 1f;

    Picture? mSprite;

    protected override void OnEnabled()
    {
        mSprite = Get<Picture>();
        OnLateFrame();
    }

    protected override void OnLateFrame()
    {
        if (mSprite.IsAlive()) mSprite.fillAmount = mfillAmount;
    }
}
