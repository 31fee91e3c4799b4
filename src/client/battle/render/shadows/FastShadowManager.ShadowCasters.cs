using Trelm.Foundation;

namespace Trelm.Battle;

public sealed partial class FastShadowManager
{
    /// <summary>A list of props that are in view. Each prop stores its own index, so that it can be removed without a search.</summary>
    public sealed class ShadowCasters(int capacity) : AdvancedList<FastShadowCaster>(capacity)
    {
        protected override void SetItemIndex(FastShadowCaster item, int idx) => item.idxInManager = idx;
        protected override int GetItemIndex(FastShadowCaster item) => item.idxInManager;
    }
}
