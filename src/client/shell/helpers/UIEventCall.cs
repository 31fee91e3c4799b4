using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>One script function behind an event of a slider, an input field, a toggle or a scroll view. It is silent once its scripts have closed.</summary>
sealed class UIEventCall(int funcIdx)
{
    readonly LuaState? scripts = LuaMgr.Running?.luaState;

    public void Run()
    {
        if (IsLive(out var trigger)) LuaFunctionCallUtil.Call(trigger, funcIdx);
    }

    public void Run(bool value)
    {
        if (IsLive(out var trigger)) LuaFunctionCallUtil.Call(trigger, funcIdx, value);
    }

    public void Run(float value)
    {
        if (IsLive(out var trigger)) LuaFunctionCallUtil.Call(trigger, funcIdx, value);
    }

    /// <summary>The next scripts count their functions anew, and would take the id for one of theirs.</summary>
    bool IsLive(out LuaFunction? trigger)
    {
        var luaMgr = LuaMgr.Running;
        trigger = luaMgr?.LuaFuncOnTriggerUIEvent;
        return scripts == luaMgr?.luaState;
    }
}
