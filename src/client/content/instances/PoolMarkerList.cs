using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Markers that remember their place in the list.</summary>
public sealed class PoolMarkerList(int capacity) : AdvancedList<IPoolMarker>(capacity)
{
    protected override void SetItemIndex(IPoolMarker item, int idx) => item.idxInList = idx;
    protected override int GetItemIndex(IPoolMarker item) => item.idxInList;
}
