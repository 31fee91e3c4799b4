namespace Trelm.UI;

/// <summary>
/// Centres an image and the text to the right of it as one unit. The image's pivot has to be its right side, and the text's pivot its left
/// side.
/// </summary>
[Exposed]
public sealed class SpriteLabelLayout : Component
{
    public UIImage? m_Sprite;
    public UILabel? m_Label;

    /// <summary>Gap between the image and the text, in UI pixels.</summary>
    public float m_SpacePixel = 5f;

    public void SetLayOut()
    {
        if (!m_Sprite.IsAlive() || !m_Label.IsAlive()) return;
        float image = m_Sprite.width, text = m_Label.textSize.X, half = (image + m_SpacePixel + text) / 2f;
        m_Sprite.Transform.LocalPosition = m_Sprite.Transform.LocalPosition with { X = image - half };
        m_Label.Transform.LocalPosition = m_Label.Transform.LocalPosition with { X = half - text };
    }
}
