using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>The widgets of a panel; each remembers its place.</summary>
public sealed class UIWidgetList : AdvancedList<UIWidget>
{
    protected override void SetItemIndex(UIWidget item, int idx) => item.idxInWidgetList = idx;
    protected override int GetItemIndex(UIWidget item) => item.idxInWidgetList;
}
