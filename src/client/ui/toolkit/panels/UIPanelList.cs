using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>All live panels; each remembers its place.</summary>
public sealed class UIPanelList : AdvancedList<UIPanel>
{
    protected override void SetItemIndex(UIPanel item, int idx) => item.idxInPanelList = idx;
    protected override int GetItemIndex(UIPanel item) => item.idxInPanelList;

    protected override void SyncItemIndexRange(int start, int end)
    {
        for (var i = start; i < end; i++)
            if (buffer[i] is { } item) item.idxInPanelList = i;
    }
}
