namespace Trelm.UI;

/// <summary>Carries two gradient colours that clips animate to the sprite of its object, which must be there.</summary>
public sealed class AnimatedGradient : Component
{
    public Color gradientTop = Color.White, gradientBottom = Color.White;

    AtlasPicture mSprite = null!;

    protected override void OnEnabled()
    {
        mSprite = Get<AtlasPicture>() ?? throw new InvalidOperationException($"'{Name}' has an {nameof(AnimatedGradient)} but no {nameof(AtlasPicture)} to colour.");
        OnLateFrame();
    }

    protected override void OnLateFrame()
    {
        mSprite.gradientTop = gradientTop;
        mSprite.gradientBottom = gradientBottom;
    }
}
