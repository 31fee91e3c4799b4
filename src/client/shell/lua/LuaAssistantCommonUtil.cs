namespace Trelm.Shell;

/// <summary>Everyday helpers for the scripts.</summary>
public static partial class LuaAssistantCommonUtil
{
    public static void QuitGame() => App.Quit();

    /// <summary>Frees what nobody uses any more.</summary>
    public static void SystemGc() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
}
