namespace Trelm.Shell;

public sealed partial class UiModuleMgr
{
    /// <summary>A window that closes after a delay, with the seconds that are left.</summary>
    sealed class DelayCloseData(int panelId, float leftTime, bool isDestroy)
    {
        public readonly int panelId = panelId;
        public readonly bool isDestroy = isDestroy;
        public float leftTime = leftTime;
    }
}
