using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>All live labels; each remembers its place.</summary>
public sealed class UILabelList(int capacity) : AdvancedList<UILabel>(capacity)
{
    protected override void SetItemIndex(UILabel item, int idx) => item.idxInLabelList = idx;
    protected override int GetItemIndex(UILabel item) => item.idxInLabelList;
}
