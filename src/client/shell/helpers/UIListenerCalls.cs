using Trelm.Scripts;
using Trelm.UI;
using static Trelm.Shell.LuaAssistantKivuUtil;
using static Trelm.Shell.LuaAssistantKivuUtil.EnumUIEventType;

namespace Trelm.Shell;

/// <summary>Calls the script functions that are recorded on an event listener, in the order in which they were bound.</summary>
static class UIListenerCalls
{
    /// <summary>Returns a reference to the field in which a listener keeps its handlers for one event type.</summary>
    delegate ref T? HandlerField<T>(UIEventListener listener);

    /// <summary>For each supported event type, the action that subscribes to a listener's events.</summary>
    static readonly Dictionary<EnumUIEventType, Action<UIEventListener>> subscribeActions = [];

    /// <summary>
    /// Function ids of the events that are being handled. A script can cause another event while it handles one, so each level has its own
    /// list.
    /// </summary>
    static readonly List<List<int>> tempCallFuncId = [];

    /// <summary>Number of events that are being handled, one inside another.</summary>
    static int depth;

    /// <summary>Notifies the scripts that one of their functions is no longer bound.</summary>
    public static readonly Action<int> Dispose = static id => LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnDisposeUIEvent, id);

    /// <summary>Adds all supported event types, each with the field in which a listener keeps its handlers.</summary>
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
        if (subscribeActions.TryGetValue(type, out var subscribe)) subscribe(listener);
    }

    // PERF: All listeners share one handler per event type, so that neither binding nor an event allocates memory.

    /// <summary>Adds an event type without a value. Its handlers are kept in the given field of a listener.</summary>
    static void Add(EnumUIEventType type, HandlerField<Action<GameObject>> getField)
    {
        Action<GameObject> handler = target => Trigger(type, target);
        subscribeActions[type] = listener =>
        {
            // Remove the handler first, so that it is never subscribed twice.
            ref var handlers = ref getField(listener);
            handlers -= handler;
            handlers += handler;
        };
    }

    /// <summary>Adds an event type with a value, such as the distance of a drag.</summary>
    static void Add<T>(EnumUIEventType type, HandlerField<Action<GameObject, T>> getField)
    {
        Action<GameObject, T> handler = (target, value) => Trigger(type, target, value);
        subscribeActions[type] = listener =>
        {
            // Remove the handler first, so that it is never subscribed twice.
            ref var handlers = ref getField(listener);
            handlers -= handler;
            handlers += handler;
        };
    }

    /// <summary>Called for an event on an object: calls all script functions that are bound to it.</summary>
    static void Trigger(EnumUIEventType type, GameObject target)
    {
        var ids = CollectFunctionIds(type, target);
        // The script functions can cause further events. Each depth has its own list of ids, so those events leave this list as it is.
        depth++;
        try
        {
            foreach (var id in ids) LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnTriggerUIEvent, id);
        }
        finally { depth--; }
    }

    /// <inheritdoc cref="Trigger(EnumUIEventType, GameObject)"/>
    static void Trigger<T>(EnumUIEventType type, GameObject target, T value)
    {
        var ids = CollectFunctionIds(type, target);
        // The script functions can cause further events. Each depth has its own list of ids, so those events leave this list as it is.
        depth++;
        try
        {
            foreach (var id in ids) LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnTriggerUIEvent, id, value);
        }
        finally { depth--; }
    }

    /// <summary>
    /// Returns the ids of the functions that are bound to this event. Events that are handled one inside another use different lists, one
    /// for each <see cref="depth"/>.
    /// </summary>
    static List<int> CollectFunctionIds(EnumUIEventType type, GameObject target)
    {
        if (depth == tempCallFuncId.Count) tempCallFuncId.Add(new(8));
        var ids = tempCallFuncId[depth];
        ids.Clear();
        if (target.Get<UIEventListener>() is not { EventFuncIds: { } bound }) return ids;
        foreach (var (eventType, functionId) in bound)
            if (eventType == (int)type) ids.Add(functionId);
        return ids;
    }
}
