using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>A script table that the host holds.</summary>
public sealed class LuaTable : LuaReference
{
    internal LuaTable(LuaState state, int id) : base(state, id) { }

    /// <summary>The number of its items from 1 on.</summary>
    public int Length
    {
        get
        {
            using var call = new LuaCall(State, Id);
            return (int)lua_objlen(call.Stack.L, -1);
        }
    }

    /// <summary>Null for a table without one.</summary>
    public LuaTable? Metatable
    {
        get
        {
            using var call = new LuaCall(State, LuaSlot.GetMetatable);
            call.Push(this);
            return call.Run<LuaTable?>(1);
        }
    }

    /// <summary>A field, or an item by its number; nil where a T can't be null is an error.</summary>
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

    /// <summary>Sets past any metatable.</summary>
    public void RawSet<TKey, T>(TKey key, T value) => Set(LuaSlot.RawSet, key, value);

    void Set<TKey, T>(LuaSlot setter, TKey key, T value)
    {
        using var call = new LuaCall(State, setter);
        call.Push(this, key, value);
        call.Run(3, 0);
    }
}
