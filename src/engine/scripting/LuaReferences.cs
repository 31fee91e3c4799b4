using System.Collections.Concurrent;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Which script values the host holds. Finalisers only note down what they drop; it is let go on the scripts' own thread.</summary>
sealed unsafe class LuaReferences(LuaState state)
{
    readonly ConcurrentQueue<int> dropped = new();
    readonly Dictionary<int, WeakReference<LuaFunction>> handlers = [];

    public int Keep(LuaStack lua, int index)
    {
        lua_pushvalue(lua.L, index);
        lua.PushShared(LuaSlot.Keep);
        lua_insert(lua.L, -2);
        return MakeId(lua, 1);
    }

    /// <summary>The same object for the same script function as long as somebody holds it, so that delegates made from it are equal.</summary>
    public LuaFunction KeepHandler(LuaStack lua, int index)
    {
        var id = HandlerId(lua, index, fresh: false);
        if (handlers.TryGetValue(id, out var known) && known.TryGetTarget(out var handler)) return handler;
        // an id whose holder is gone may wait in the queue already: take another
        if (known is not null) id = HandlerId(lua, index, fresh: true);
        handler = new LuaFunction(state, id);
        handlers[id] = new(handler);
        return handler;
    }

    public void Drop(int id)
    {
        if (state.IsOpen) dropped.Enqueue(id);
    }

    /// <summary>Once a frame.</summary>
    public void LetGoOfDropped()
    {
        while (dropped.TryDequeue(out var id))
        {
            handlers.Remove(id);
            using var call = new LuaCall(state, LuaSlot.LetGo);
            call.Stack.PushNumber(id);
            call.Run(1, 0);
        }
    }

    static int HandlerId(LuaStack lua, int index, bool fresh)
    {
        lua_pushvalue(lua.L, index);
        lua.PushShared(LuaSlot.KeepHandler);
        lua_insert(lua.L, -2);
        lua_pushboolean(lua.L, fresh ? 1 : 0);
        return MakeId(lua, 2);
    }

    static int MakeId(LuaStack lua, int arguments)
    {
        lua.Make(arguments);
        var id = (int)lua.Number(-1);
        lua_settop(lua.L, -2);
        return id;
    }
}
