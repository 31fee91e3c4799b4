using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>A script table that the host can read and change.</summary>
public sealed class LuaTable : LuaReference
{
    internal LuaTable(LuaState state, int id) : base(state, id) { }

    /// <summary>Number of items in a table that is used as a list.</summary>
    public int Length
    {
        get
        {
            using var call = new LuaCall(State, Id);
            return (int)lua_objlen(call.Stack.L, -1);
        }
    }

    /// <summary>The metatable, or null if the table has none.</summary>
    public LuaTable? Metatable
    {
        get
        {
            using var call = new LuaCall(State, LuaSlot.GetMetatable);
            call.Push(this);
            return call.Run<LuaTable?>(argumentCount: 1);
        }
    }

    /// <summary>
    /// Returns the value of a key, which is the name of a field or the number of an item. Throws if the value is nil and T cannot be null.
    /// </summary>
    public T Get<TKey, T>(TKey key)
    {
        using var call = new LuaCall(State, LuaSlot.GetField);
        call.Push(this, key);
        return call.Run<T>(argumentCount: 2);
    }

    /// <summary>Returns the field with this name.</summary>
    public T Get<T>(string key) => Get<string, T>(key);

    /// <summary>Returns the item with this number. The first item has the number 1.</summary>
    public T Get<T>(int key) => Get<int, T>(key);

    /// <summary>Returns the function with this name, or null if there is none.</summary>
    public LuaFunction? GetFunction(string name) => Get<LuaFunction?>(name);

    /// <summary>Returns the table with this name, or null if there is none.</summary>
    public LuaTable? GetTable(string name) => Get<LuaTable?>(name);

    /// <summary>Returns the function at the end of a path such as "ui.panels.Open", or null if any part of the path is missing.</summary>
    public LuaFunction? FindFunction(string path)
    {
        var dot = path.IndexOf('.');
        if (dot < 0) return GetFunction(path);
        using var inner = GetTable(path[..dot]);
        return inner?.FindFunction(path[(dot + 1)..]);
    }

    /// <summary>Sets the value of a key, as the assignment `table[key] = value` does in a script.</summary>
    public void Set<TKey, T>(TKey key, T value) => Set(LuaSlot.SetField, key, value);

    /// <summary>Sets the value of a key without calling any function of the metatable.</summary>
    public void RawSet<TKey, T>(TKey key, T value) => Set(LuaSlot.RawSet, key, value);

    void Set<TKey, T>(LuaSlot setter, TKey key, T value)
    {
        using var call = new LuaCall(State, setter);
        call.Push(this, key, value);
        call.Run(argumentCount: 3, resultCount: 0);
    }
}
