using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>The back key, and the way out that the scripts take.</summary>
[Exposed]
public static class AndroidHelper
{
    /// <summary>Hands the back key to the scripts; before they run it does nothing.</summary>
    public static void OnBackPressed() => LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnBackPressed);

    public static void QuitGame() => GameUtil.Quit();
}
