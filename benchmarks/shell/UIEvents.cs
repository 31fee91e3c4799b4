using Trelm.Battle;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>Measures 10,000 button events on their way to the scripts.</summary>
public class UIEvents
{
    const int Events = 10_000;

    readonly EntityAdmin admin = new();
    GameObject button = null!;

    /// <summary>Makes a button whose clicks and presses are passed to a script function.</summary>
    [GlobalSetup]
    public void Open()
    {
        EntityAdminUtil.Running = admin;
        admin.Init();
        admin.luaMgr.luaState = new LuaState();
        admin.luaMgr.luaState.RunText("heard = 0 LuaMainLoop = { OnTriggerUIEvent = function(id, value) heard = heard + id end }");
        button = new("button");
        var listener = UIEventListener.Get(button);
        LuaAssistantKivuUtil.BindUIEvent(listener, (int)LuaAssistantKivuUtil.EnumUIEventType.onClick, funcIdx: 1, isAdd: true);
        LuaAssistantKivuUtil.BindUIEvent(listener, (int)LuaAssistantKivuUtil.EnumUIEventType.onPress, funcIdx: 2, isAdd: true);
    }

    [GlobalCleanup] public void Close() => admin.luaMgr.luaState!.Dispose();

    [Benchmark]
    public void Clicks()
    {
        for (var i = 0; i < Events; i++) MethodCalls.Notify(button, "OnClick");
    }

    [Benchmark]
    public void Presses()
    {
        for (var i = 0; i < Events; i++) MethodCalls.Notify(button, "OnPress", true);
    }
}
