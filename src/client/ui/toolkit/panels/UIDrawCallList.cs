using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>A list of batches. Each item stores its own index, so removing it needs no search.</summary>
public sealed class UIDrawCallList : AdvancedList<WidgetBatch>
{
    protected override void SetItemIndex(WidgetBatch item, int idx) => item.idxInDrawCallList = idx;
    protected override int GetItemIndex(WidgetBatch item) => item.idxInDrawCallList;
}
