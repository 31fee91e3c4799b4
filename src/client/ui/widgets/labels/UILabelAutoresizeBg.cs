namespace Trelm.UI;

/// <summary>Resizes a background picture to the text in front of it, or to the larger one of two texts.</summary>
[Exposed]
public sealed class UILabelAutoresizeBg : Component
{
    public enum EResizeDir { Horizontal = 1, Vertical = 2 }

    /// <summary>Selects whether the width or the height of the picture follows the text.</summary>
    public EResizeDir resizeDir = EResizeDir.Vertical;

    /// <summary>The labels in front of the picture. The second one is optional. The picture is resized to the larger label.</summary>
    public UILabel? lbl, lbl2;

    /// <summary>The background picture.</summary>
    public Picture? pic;

    /// <summary>How much larger than the text the picture is, in UI units.</summary>
    public int picExtention = 4;

    /// <summary>Height of the picture, or 2 without a picture, which is the smallest height of a widget.</summary>
    public int height => pic.IsAlive() ? pic.height : 2;

    /// <summary>
    /// Sets the text of the first label and resizes the picture. Returns the new width or height of the picture, depending on
    /// <see cref="resizeDir"/>, or 0 when the text is empty or a widget is missing.
    /// </summary>
    public float SetText(string? text) => SetText(text, lbl, lbl2);

    /// <summary>
    /// Sets the text of the second label and resizes the picture. Returns the new width or height of the picture, or 0, like
    /// <see cref="SetText(string)"/>.
    /// </summary>
    public float SetText2(string? text) => SetText(text, lbl2, lbl);

    /// <summary>
    /// Sets the text of one label. The picture gets the width or height of the larger label, plus the margin <see cref="picExtention"/>.
    /// Returns this new width or height, or 0 if nothing was changed.
    /// </summary>
    float SetText(string? text, UILabel? label, UILabel? other)
    {
        if (!label.IsAlive() || !pic.IsAlive() || string.IsNullOrEmpty(text)) return 0f;
        label.text = text;
        switch (resizeDir)
        {
            case EResizeDir.Horizontal:
                var otherWidth = other.IsAlive() ? other.width : 0;
                var newWidth = Math.Max(label.width, otherWidth) + picExtention;
                pic.width = newWidth;
                return newWidth;
            case EResizeDir.Vertical:
                var otherHeight = other.IsAlive() ? other.height : 0;
                var newHeight = Math.Max(label.height, otherHeight) + picExtention;
                pic.height = newHeight;
                return newHeight;
            default:
                return 0f;
        }
    }
}
