using Trelm.Foundation;

namespace Trelm.Battle;

public sealed partial class FastShadowManager
{
    /// <summary>Props that are in view; each knows its place.</summary>
    public sealed class ShadowCasters(int capacity) : AdvancedList<FastShadowCaster>(capacity)
    {
        protected override void SetItemIndex(FastShadowCaster item, int idx) => item.idxInManager = idx;
        protected override int GetItemIndex(FastShadowCaster item) => item.idxInManager;
    }
}
