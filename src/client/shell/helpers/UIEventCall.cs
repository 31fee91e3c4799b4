using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>
/// Calls a script function for an event of a slider, an input field, a toggle or a scroll view. Does nothing when the scripts that bound
/// the function have closed.
/// </summary>
sealed class UIEventCall(int funcIdx)
{
    /// <summary>The Lua state to which the function belongs.</summary>
    readonly LuaState? scripts = LuaMgr.Running?.luaState;

    public void Run()
    {
        if (AreScriptsRunning(out var trigger)) LuaFunctionCallUtil.Call(trigger, funcIdx);
    }

    public void Run(bool value)
    {
        if (AreScriptsRunning(out var trigger)) LuaFunctionCallUtil.Call(trigger, funcIdx, value);
    }

    public void Run(float value)
    {
        if (AreScriptsRunning(out var trigger)) LuaFunctionCallUtil.Call(trigger, funcIdx, value);
    }

    /// <summary>
    /// Returns true while the scripts that bound the function still run. Scripts that start later use the same id for another function.
    /// </summary>
    /// <param name="trigger">The function that calls other script functions by their ids.</param>
    bool AreScriptsRunning(out LuaFunction? trigger)
    {
        var luaMgr = LuaMgr.Running;
        trigger = luaMgr?.LuaFuncOnTriggerUIEvent;
        return scripts == luaMgr?.luaState;
    }
}
