namespace Trelm.UI;

/// <summary>Makes a picture as large as the text, or the larger of two texts, in front of it.</summary>
[Exposed]
public sealed class UILabelAutoresizeBg : Component
{
    public enum EResizeDir { Horizontal = 1, Vertical = 2 }

    public EResizeDir resizeDir = EResizeDir.Vertical;
    public UILabel? lbl, lbl2;
    public Picture? pic;

    /// <summary>What the picture is larger.</summary>
    public int picExtention = 4;

    public int height => pic.IsAlive() ? pic.height : 2;

    /// <summary>The picture's new size in its direction; 0 where nothing was done.</summary>
    public float SetText(string? text) => SetText(text, lbl, lbl2);

    /// <inheritdoc cref="SetText(string)"/>
    public float SetText2(string? text) => SetText(text, lbl2, lbl);

    float SetText(string? text, UILabel? label, UILabel? other)
    {
        if (!label.IsAlive() || !pic.IsAlive() || string.IsNullOrEmpty(text)) return 0f;
        label.text = text;
        switch (resizeDir)
        {
            case EResizeDir.Horizontal: return pic.width = Math.Max(label.width, other.IsAlive() ? other.width : 0) + picExtention;
            case EResizeDir.Vertical: return pic.height = Math.Max(label.height, other.IsAlive() ? other.height : 0) + picExtention;
            default: return 0f;
        }
    }
}
