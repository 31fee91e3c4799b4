namespace Trelm.UI;

/// <summary>Carries two gradient colours that clips animate to the sprite of its object, which must be there.</summary>
public sealed class AnimatedGradient : Component
{
    public Color gradientTop = Color.White, gradientBottom = Color.White;

    UISprite mSprite = null!;

    protected override void OnEnabled()
    {
        mSprite = Get<UISprite>() ?? throw new InvalidOperationException($"'{Name}' has an {nameof(AnimatedGradient)} but no {nameof(UISprite)} to colour.");
        OnLateFrame();
    }

    protected override void OnLateFrame()
    {
        mSprite.gradientTop = gradientTop;
        mSprite.gradientBottom = gradientBottom;
    }
}
