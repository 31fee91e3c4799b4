using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Copies dictionaries into Lua tables, and back.</summary>
sealed class DictionaryConverter<TDictionary, TKey, TValue> : LuaConverter<TDictionary>
    where TDictionary : class, IEnumerable<KeyValuePair<TKey, TValue>> where TKey : notnull
{
    public override string Name => "table";

    public override bool Fits(LuaStack lua, int index) => lua.IsNil(index) || lua.Kind(index) == LuaKind.Table;

    /// <summary>Copies all keys and values of a Lua table into a dictionary.</summary>
    public override TDictionary Read(LuaStack lua, int index)
    {
        if (lua.Kind(index) != LuaKind.Table) throw lua.Expected(index, Name);
        var entries = new Dictionary<TKey, TValue>();
        // lua_next replaces the key on top of the stack with the next key of the table and its value. Nil stands before the first key.
        lua.PushNil();
        while (lua_next(lua.L, index) != 0)
        {
            var valueIndex = lua.Count;
            var keyIndex = valueIndex - 1;
            var key = lua.Get<TKey>(keyIndex);
            entries[key] = lua.Get<TValue>(valueIndex);
            lua_settop(lua.L, keyIndex);
        }
        return (TDictionary)(object)entries;
    }

    /// <summary>Copies a dictionary into a new Lua table, or pushes nil for null.</summary>
    public override void Push(LuaStack lua, TDictionary? value)
    {
        if (value is null)
        {
            lua.PushNil();
            return;
        }
        lua.PushTable(itemCount: 0, fieldCount: value.Count());
        foreach (var (key, item) in value)
        {
            lua.Push(key);
            lua.Push(item);
            lua.SetField();
        }
    }
}
