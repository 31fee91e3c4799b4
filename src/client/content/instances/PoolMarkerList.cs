using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>List of markers that store their own index in the list.</summary>
public sealed class PoolMarkerList(int capacity) : AdvancedList<IPoolMarker>(capacity)
{
    protected override void SetItemIndex(IPoolMarker item, int idx) => item.idxInList = idx;
    protected override int GetItemIndex(IPoolMarker item) => item.idxInList;
}
