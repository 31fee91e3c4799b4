using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>Draw calls; each remembers its place.</summary>
public sealed class UIDrawCallList : AdvancedList<UIDrawCall>
{
    protected override void SetItemIndex(UIDrawCall item, int idx) => item.idxInDrawCallList = idx;
    protected override int GetItemIndex(UIDrawCall item) => item.idxInDrawCallList;
}
