using Trelm.Foundation;

namespace Trelm.UI;

public sealed partial class HeadBarUpdateManager
{
    /// <summary>
    /// An object that is scaled with the camera's height. Scripts keep it to end the scaling with <see cref="RemoveZoomScaleData"/>.
    /// </summary>
    public sealed class ZoomScaleObj(Transform trans)
    {
        public readonly Transform Trans = trans;

        /// <summary>Index of this object in its list, or -1 when it is in none.</summary>
        public int idxInAdvancedList = -1;
    }

    // An AdvancedList removes an item quickly, because each item stores its own index. These classes say in which field.

    sealed class TroopHeadBarRootList : AdvancedList<TroopHeadBarRoot>
    {
        protected override int GetItemIndex(TroopHeadBarRoot item) => item.idxInAdvancedList;
        protected override void SetItemIndex(TroopHeadBarRoot item, int idx) => item.idxInAdvancedList = idx;
    }

    sealed class HeadBarDepthList : AdvancedList<HeadBarDepth>
    {
        protected override int GetItemIndex(HeadBarDepth item) => item.idxInAdvancedList;
        protected override void SetItemIndex(HeadBarDepth item, int idx) => item.idxInAdvancedList = idx;
    }

    sealed class ZoomScaleObjList : AdvancedList<ZoomScaleObj>
    {
        protected override int GetItemIndex(ZoomScaleObj item) => item.idxInAdvancedList;
        protected override void SetItemIndex(ZoomScaleObj item, int idx) => item.idxInAdvancedList = idx;
    }
}
