using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>The list of all live labels. Each item stores its own index, so removing it needs no search.</summary>
public sealed class UILabelList(int capacity) : AdvancedList<UILabel>(capacity)
{
    protected override void SetItemIndex(UILabel item, int idx) => item.idxInLabelList = idx;
    protected override int GetItemIndex(UILabel item) => item.idxInLabelList;
}
