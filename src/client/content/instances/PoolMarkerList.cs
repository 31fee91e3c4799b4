using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>A list of pool markers. Each marker stores its own index, so that removing it needs no search.</summary>
public sealed class PoolMarkerList(int capacity) : AdvancedList<IPoolMarker>(capacity)
{
    protected override void SetItemIndex(IPoolMarker item, int idx) => item.idxInList = idx;
    protected override int GetItemIndex(IPoolMarker item) => item.idxInList;
}
