using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>Handles the back key, and lets scripts quit the game.</summary>
[Exposed]
public static class AndroidHelper
{
    /// <summary>Passes the back key to the scripts. Does nothing while no scripts run.</summary>
    public static void OnBackPressed() => LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnBackPressed);

    public static void QuitGame() => GameUtil.Quit();
}
