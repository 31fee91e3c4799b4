using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>The widgets of a panel. Each item stores its own index, so removing it needs no search.</summary>
public sealed class UIWidgetList : AdvancedList<Widget>
{
    protected override void SetItemIndex(Widget item, int idx) => item.idxInWidgetList = idx;
    protected override int GetItemIndex(Widget item) => item.idxInWidgetList;
}
