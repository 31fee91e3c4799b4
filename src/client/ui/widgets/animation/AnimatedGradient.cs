namespace Trelm.UI;

/// <summary>
/// Copies two gradient colours, which animation clips change, to the atlas picture of its object in every frame. Throws when the object has
/// no such picture.
/// </summary>
public sealed class AnimatedGradient : Component
{
    public Color gradientTop = Color.White, gradientBottom = Color.White;

    AtlasPicture mSprite = null!;

    protected override void OnEnabled()
    {
        mSprite = Get<AtlasPicture>()
            ?? throw new InvalidOperationException($"'{Name}' has an {nameof(AnimatedGradient)} but no {nameof(AtlasPicture)} to colour.");
        OnLateFrame();
    }

    protected override void OnLateFrame()
    {
        mSprite.gradientTop = gradientTop;
        mSprite.gradientBottom = gradientBottom;
    }
}
