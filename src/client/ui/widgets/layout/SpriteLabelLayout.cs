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

    /// <summary>Gap between the image and the text, in UI units.</summary>
    public float m_SpacePixel = 5f;

    /// <summary>Places the image and the text, so that the centre of both together lies at x = 0.</summary>
    public void SetLayOut()
    {
        if (!m_Sprite.IsAlive() || !m_Label.IsAlive()) return;
        float imageWidth = m_Sprite.width;
        var textWidth = m_Label.textSize.X;
        var halfWidth = (imageWidth + m_SpacePixel + textWidth) / 2f;
        // The position of the image is that of its right side, and the position of the text that of its left side.
        m_Sprite.Transform.LocalPosition = m_Sprite.Transform.LocalPosition with { X = imageWidth - halfWidth };
        m_Label.Transform.LocalPosition = m_Label.Transform.LocalPosition with { X = halfWidth - textWidth };
    }
}
