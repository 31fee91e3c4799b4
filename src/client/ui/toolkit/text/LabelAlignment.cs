namespace Trelm.UI;

/// <summary>
/// Horizontal alignment of the lines in a label.
/// Automatic follows the pivot of the label, but puts right-to-left texts on the right instead of the left.
/// </summary>
[Exposed]
public enum LabelAlignment { Automatic, Left, Center, Right, Justified }
