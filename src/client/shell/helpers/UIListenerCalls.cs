using Trelm.Scripts;
using Trelm.UI;
using static Trelm.Shell.LuaAssistantKivuUtil;
using static Trelm.Shell.LuaAssistantKivuUtil.EnumUIEventType;

namespace Trelm.Shell;

/// <summary>Carries what an event listener hears to the script functions recorded on it, in the order of their binding.</summary>
static class UIListenerCalls
{
    // PERF: one handler for each kind of event, shared by all listeners, so that neither binding nor an event makes garbage
    static readonly Action<GameObject> submit = static on => Trigger(onSubmit, on), click = static on => Trigger(onClick, on),
        doubleClick = static on => Trigger(onDoubleClick, on), dragStart = static on => Trigger(onDragStart, on), dragOver = static on => Trigger(onDragOver, on),
        dragOut = static on => Trigger(onDragOut, on), dragEnd = static on => Trigger(onDragEnd, on);
    static readonly Action<GameObject, bool> hover = static (on, over) => Trigger(onHover, on, over), press = static (on, down) => Trigger(onPress, on, down),
        select = static (on, selected) => Trigger(onSelect, on, selected), tooltip = static (on, shown) => Trigger(onTooltip, on, shown);
    static readonly Action<GameObject, float> scroll = static (on, amount) => Trigger(onScroll, on, amount);
    static readonly Action<GameObject, Vector2> drag = static (on, delta) => Trigger(onDrag, on, delta);
    static readonly Action<GameObject, GameObject> drop = static (on, dropped) => Trigger(onDrop, on, dropped);
    static readonly Action<GameObject, Key> key = static (on, pressed) => Trigger(onKey, on, pressed);

    /// <summary>The ids of the events being handed out: a script may cause an event within another.</summary>
    static readonly List<List<int>> tempCallFuncId = [];
    static int depth;

    /// <summary>Tells the scripts that a function of theirs is no longer bound.</summary>
    public static readonly Action<int> Dispose = static id => LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnDisposeUIEvent, id);

    /// <summary>Hears events of a type from now on; a type that listeners don't know changes nothing.</summary>
    public static void Listen(UIEventListener listener, EnumUIEventType type)
    {
        switch (type)
        {
            case onSubmit: listener.onSubmit = submit; break;
            case onClick: listener.onClick = click; break;
            case onDoubleClick: listener.onDoubleClick = doubleClick; break;
            case onHover: listener.onHover = hover; break;
            case onPress:
                // the button's own look listens, too
                listener.onPress -= press;
                listener.onPress += press;
                break;
            case onSelect: listener.onSelect = select; break;
            case onScroll: listener.onScroll = scroll; break;
            case onDragStart: listener.onDragStart = dragStart; break;
            case onDrag: listener.onDrag = drag; break;
            case onDragOver: listener.onDragOver = dragOver; break;
            case onDragOut: listener.onDragOut = dragOut; break;
            case onDragEnd: listener.onDragEnd = dragEnd; break;
            case onDrop: listener.onDrop = drop; break;
            case onKey: listener.onKey = key; break;
            case onTooltip: listener.onTooltip = tooltip; break;
        }
    }

    static void Trigger(EnumUIEventType type, GameObject on)
    {
        var ids = Collect(type, on);
        try
        {
            foreach (var id in ids) LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnTriggerUIEvent, id);
        }
        finally { depth--; }
    }

    static void Trigger<T>(EnumUIEventType type, GameObject on, T value)
    {
        var ids = Collect(type, on);
        try
        {
            foreach (var id in ids) LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnTriggerUIEvent, id, value);
        }
        finally { depth--; }
    }

    static List<int> Collect(EnumUIEventType type, GameObject on)
    {
        if (depth == tempCallFuncId.Count) tempCallFuncId.Add(new(8));
        var ids = tempCallFuncId[depth++];
        ids.Clear();
        if (on.Get<UIEventListener>() is not { EventFuncIds: { } bound }) return ids;
        foreach (var pair in bound)
            if (pair.x == (int)type) ids.Add(pair.y);
        return ids;
    }
}
