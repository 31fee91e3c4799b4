using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>The rectangles right below another; each remembers its place.</summary>
public sealed class UIRectList : AdvancedList<AnchoredRect>
{
    protected override void SetItemIndex(AnchoredRect item, int idx) => item.idxInRectList = idx;
    protected override int GetItemIndex(AnchoredRect item) => item.idxInRectList;
}
