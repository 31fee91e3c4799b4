namespace Trelm.UI;

/// <summary>Notifies the UI when the player's coins, reserve troops or honour have changed.</summary>
public sealed class UI_GlobalParamentMgr
{
    static UI_GlobalParamentMgr? instance;

    public Action? RefreshCoin, RefreshReservePopulation, RefreshHonor;

    public static UI_GlobalParamentMgr Get() => instance ??= new();

    public static void DoRefreshCoin() => Get().RefreshCoin?.Invoke();
    public static void DoRefreshReservePopulation() => Get().RefreshReservePopulation?.Invoke();
    public static void DoRefreshHonor() => Get().RefreshHonor?.Invoke();
}
