using Trelm.Scripts;
using Trelm.UI;
using static Trelm.Shell.LuaAssistantKivuUtil;
using static Trelm.Shell.LuaAssistantKivuUtil.EnumUIEventType;

namespace Trelm.Shell;

/// <summary>Calls the script functions that are recorded on an event listener, in the order in which they were bound.</summary>
static class UIListenerCalls
{
    /// <summary>Returns a reference to the field in which a listener keeps its handlers for one event type.</summary>
    delegate ref T? Place<T>(UIEventListener listener);

    static readonly Dictionary<EnumUIEventType, Action<UIEventListener>> known = [];

    /// <summary>
    /// Function ids of the events that are being handled. A script can cause another event while it handles one, so each level has its own
    /// list.
    /// </summary>
    static readonly List<List<int>> tempCallFuncId = [];
    static int depth;

    /// <summary>Notifies the scripts that one of their functions is no longer bound.</summary>
    public static readonly Action<int> Dispose = static id => LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnDisposeUIEvent, id);

    static UIListenerCalls()
    {
        Add(onSubmit, static listener => ref listener.onSubmit);
        Add(onClick, static listener => ref listener.onClick);
        Add(onDoubleClick, static listener => ref listener.onDoubleClick);
        Add(onDragStart, static listener => ref listener.onDragStart);
        Add(onDragOver, static listener => ref listener.onDragOver);
        Add(onDragOut, static listener => ref listener.onDragOut);
        Add(onDragEnd, static listener => ref listener.onDragEnd);
        Add<bool>(onHover, static listener => ref listener.onHover);
        Add<bool>(onPress, static listener => ref listener.onPress);
        Add<bool>(onSelect, static listener => ref listener.onSelect);
        Add<bool>(onTooltip, static listener => ref listener.onTooltip);
        Add<float>(onScroll, static listener => ref listener.onScroll);
        Add<Vector2>(onDrag, static listener => ref listener.onDrag);
        Add<GameObject>(onDrop, static listener => ref listener.onDrop);
        Add<Key>(onKey, static listener => ref listener.onKey);
    }

    /// <summary>Subscribes to a listener's events of one type, in addition to other handlers. Unsupported types are ignored.</summary>
    public static void Listen(UIEventListener listener, EnumUIEventType type)
    {
        if (known.TryGetValue(type, out var listen)) listen(listener);
    }

    // PERF: All listeners share one handler per event type, so that neither binding nor an event allocates memory.
    static void Add(EnumUIEventType type, Place<Action<GameObject>> place)
    {
        Action<GameObject> call = on => Trigger(type, on);
        known[type] = listener =>
        {
            ref var handlers = ref place(listener);
            handlers -= call;
            handlers += call;
        };
    }

    static void Add<T>(EnumUIEventType type, Place<Action<GameObject, T>> place)
    {
        Action<GameObject, T> call = (on, value) => Trigger(type, on, value);
        known[type] = listener =>
        {
            ref var handlers = ref place(listener);
            handlers -= call;
            handlers += call;
        };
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
