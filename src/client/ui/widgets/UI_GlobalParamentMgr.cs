namespace Trelm.UI;

/// <summary>Notifies the UI when the player's coins, reserve troops or honour have changed.</summary>
public sealed class UI_GlobalParamentMgr
{
    static UI_GlobalParamentMgr? instance;

    /// <summary>Called when the amount of coins, reserve troops or honour has changed.</summary>
    public Action? RefreshCoin, RefreshReservePopulation, RefreshHonor;

    /// <summary>Returns the only instance.</summary>
    public static UI_GlobalParamentMgr Get() => instance ??= new();

    public static void DoRefreshCoin() => Get().RefreshCoin?.Invoke();
    public static void DoRefreshReservePopulation() => Get().RefreshReservePopulation?.Invoke();
    public static void DoRefreshHonor() => Get().RefreshHonor?.Invoke();
}
