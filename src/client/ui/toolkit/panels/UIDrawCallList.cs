using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>Draw calls; each remembers its place.</summary>
public sealed class UIDrawCallList : AdvancedList<WidgetBatch>
{
    protected override void SetItemIndex(WidgetBatch item, int idx) => item.idxInDrawCallList = idx;
    protected override int GetItemIndex(WidgetBatch item) => item.idxInDrawCallList;
}
