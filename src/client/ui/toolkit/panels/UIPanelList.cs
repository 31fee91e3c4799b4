using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>All live panels; each remembers its place.</summary>
public sealed class UIPanelList : AdvancedList<UIPanel>
{
    protected override void SetItemIndex(UIPanel item, int idx) => item.idxInPanelList = idx;
    protected override int GetItemIndex(UIPanel item) => item.idxInPanelList;
}
