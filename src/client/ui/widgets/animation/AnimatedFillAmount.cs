namespace Trelm.UI;

/// <summary>Copies <see cref="mfillAmount"/>, which animation clips change, to the picture of its object in every frame.</summary>
public sealed class AnimatedFillAmount : Component
{
    /// <summary>The fill amount of the picture, from 0 to 1.</summary>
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
