using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>Draw calls; each remembers its place.</summary>
public sealed class UIDrawCallList : AdvancedList<UIDrawCall>
{
    protected override void SetItemIndex(UIDrawCall item, int idx) => item.idxInDrawCallList = idx;
    protected override int GetItemIndex(UIDrawCall item) => item.idxInDrawCallList;

    protected override void SyncItemIndexRange(int start, int end)
    {
        for (var i = start; i < end; i++)
            if (buffer[i] is { } item) item.idxInDrawCallList = i;
    }
}
