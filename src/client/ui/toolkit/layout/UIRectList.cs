using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>The child rectangles of a rectangle. Each item stores its own index, so removing it needs no search.</summary>
public sealed class UIRectList : AdvancedList<AnchoredRect>
{
    protected override void SetItemIndex(AnchoredRect item, int idx) => item.idxInRectList = idx;
    protected override int GetItemIndex(AnchoredRect item) => item.idxInRectList;
}
