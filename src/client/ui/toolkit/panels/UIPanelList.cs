using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>All live panels; each remembers its place.</summary>
public sealed class UIPanelList : AdvancedList<WidgetPanel>
{
    protected override void SetItemIndex(WidgetPanel item, int idx) => item.idxInPanelList = idx;
    protected override int GetItemIndex(WidgetPanel item) => item.idxInPanelList;
}
