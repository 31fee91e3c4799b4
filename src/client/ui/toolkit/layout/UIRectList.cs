using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>The rectangles right below another; each remembers its place.</summary>
public sealed class UIRectList : AdvancedList<UIRect>
{
    protected override void SetItemIndex(UIRect item, int idx) => item.idxInRectList = idx;
    protected override int GetItemIndex(UIRect item) => item.idxInRectList;
}
