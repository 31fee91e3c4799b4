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
            return call.Run<LuaTable?>(1);
        }
    }

    /// <summary>Returns a field by its name, or an item by its number. Throws when the value is nil and T cannot be null.</summary>
    public T Get<TKey, T>(TKey key)
    {
        using var call = new LuaCall(State, LuaSlot.GetField);
        call.Push(this, key);
        return call.Run<T>(2);
    }

    public T Get<T>(string key) => Get<string, T>(key);

    public T Get<T>(int key) => Get<int, T>(key);

    /// <summary>A function by name; null when there is none.</summary>
    public LuaFunction? GetFunction(string name) => Get<LuaFunction?>(name);

    /// <summary>A table by name; null when there is none.</summary>
    public LuaTable? GetTable(string name) => Get<LuaTable?>(name);

    /// <summary>The function at the end of a path such as "ui.panels.Open"; null when any part of it is missing.</summary>
    public LuaFunction? FindFunction(string path)
    {
        var dot = path.IndexOf('.');
        if (dot < 0) return GetFunction(path);
        using var inner = GetTable(path[..dot]);
        return inner?.FindFunction(path[(dot + 1)..]);
    }

    public void Set<TKey, T>(TKey key, T value) => Set(LuaSlot.SetField, key, value);

    /// <summary>Sets a field without calling functions of the metatable.</summary>
    public void RawSet<TKey, T>(TKey key, T value) => Set(LuaSlot.RawSet, key, value);

    void Set<TKey, T>(LuaSlot setter, TKey key, T value)
    {
        using var call = new LuaCall(State, setter);
        call.Push(this, key, value);
        call.Run(3, 0);
    }
}
