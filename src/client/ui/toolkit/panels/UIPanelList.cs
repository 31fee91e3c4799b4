using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>The list of all live panels. Each item stores its own index, so removing it needs no search.</summary>
public sealed class UIPanelList : AdvancedList<WidgetPanel>
{
    protected override void SetItemIndex(WidgetPanel item, int idx) => item.idxInPanelList = idx;
    protected override int GetItemIndex(WidgetPanel item) => item.idxInPanelList;
}
