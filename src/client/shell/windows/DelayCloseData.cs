namespace Trelm.Shell;

public sealed partial class UiModuleMgr
{
    /// <summary>A window that is to close after a while.</summary>
    sealed class DelayCloseData(int panelId, float leftTime, bool isDestroy)
    {
        public readonly int panelId = panelId;
        public readonly bool isDestroy = isDestroy;
        public float leftTime = leftTime;
    }
}
