using System.Collections.Concurrent;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// Stores the script values that the host refers to in the Lua registry, which keeps them alive. Finalisers run on another thread, so they
/// only queue the id of a value, and the thread of the scripts releases it later.
/// </summary>
sealed unsafe class LuaReferences(LuaState state)
{
    /// <summary>The ids of values that the host no longer uses, until they are removed from the registry.</summary>
    readonly ConcurrentQueue<int> dropped = new();

    /// <summary>The <see cref="LuaFunction"/> of each script function that serves as an event handler, by its id.</summary>
    readonly Dictionary<int, WeakReference<LuaFunction>> handlers = [];

    /// <summary>Stores a value from the Lua stack and returns its id, which is its index in the registry.</summary>
    public int Keep(LuaStack lua, int index)
    {
        // Push a copy of the value as the argument, and insert the Lua function `keep` below it.
        lua_pushvalue(lua.L, index);
        lua.PushSlot(LuaSlot.Keep);
        lua_insert(lua.L, -2);
        return CallForId(lua, 1);
    }

    /// <summary>
    /// Stores a script function from the Lua stack that becomes an event handler. The same function gives the same object as long as the
    /// host uses it. Therefore delegates made from it are equal, and the handler can be removed from the event again.
    /// </summary>
    public LuaFunction KeepHandler(LuaStack lua, int index)
    {
        var id = KeepHandler(lua, index, alwaysNew: false);
        if (handlers.TryGetValue(id, out var known))
        {
            if (known.TryGetTarget(out var existing)) return existing;
            // The earlier object is gone, and its id may be queued for release already. So store the function again under a new id.
            id = KeepHandler(lua, index, alwaysNew: true);
        }
        var handler = new LuaFunction(state, id);
        handlers[id] = new(handler);
        return handler;
    }

    /// <summary>Queues a value for release, when the host no longer uses it. Any thread may call this.</summary>
    public void Drop(int id)
    {
        if (state.IsOpen) dropped.Enqueue(id);
    }

    /// <summary>Releases the queued values. This is called once in every frame.</summary>
    public void ReleaseDropped()
    {
        while (dropped.TryDequeue(out var id))
        {
            handlers.Remove(id);
            using var call = new LuaCall(state, LuaSlot.Release);
            call.Stack.PushNumber(id);
            call.Run(argumentCount: 1, resultCount: 0);
        }
    }

    /// <summary>
    /// Stores a function as an event handler and returns its id, which is the same each time unless a new one is requested.
    /// </summary>
    static int KeepHandler(LuaStack lua, int index, bool alwaysNew)
    {
        // Push a copy of the script function as the first argument, and insert the Lua function `keepHandler` below it.
        lua_pushvalue(lua.L, index);
        lua.PushSlot(LuaSlot.KeepHandler);
        lua_insert(lua.L, -2);
        lua_pushboolean(lua.L, alwaysNew ? 1 : 0);
        return CallForId(lua, 2);
    }

    /// <summary>Calls the function on the Lua stack with its arguments, and returns its result as an id.</summary>
    static int CallForId(LuaStack lua, int argumentCount)
    {
        lua.CallPushed(argumentCount);
        var id = (int)lua.Number(-1);
        lua_pop(lua.L, 1);
        return id;
    }
}
