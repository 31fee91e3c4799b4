using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Copies dictionaries into Lua tables, and back.</summary>
sealed class DictionaryConverter<TDictionary, TKey, TValue> : LuaConverter<TDictionary>
    where TDictionary : class, IEnumerable<KeyValuePair<TKey, TValue>> where TKey : notnull
{
    public override string Name => "table";

    public override bool Fits(LuaStack lua, int index) => lua.IsNil(index) || lua.Kind(index) == LuaKind.Table;

    public override TDictionary Read(LuaStack lua, int index)
    {
        if (lua.Kind(index) != LuaKind.Table) throw lua.Expected(index, Name);
        var entries = new Dictionary<TKey, TValue>();
        lua.PushNil();
        while (lua_next(lua.L, index) != 0)
        {
            var value = lua.Count;
            entries[lua.Get<TKey>(value - 1)] = lua.Get<TValue>(value);
            lua_settop(lua.L, value - 1);
        }
        return (TDictionary)(object)entries;
    }

    public override void Push(LuaStack lua, TDictionary? value)
    {
        if (value is null)
        {
            lua.PushNil();
            return;
        }
        lua.PushShared(LuaSlot.NewTable);
        lua.PushNumber(0);
        lua.PushNumber(value.Count());
        lua.Make(2);
        foreach (var (key, item) in value)
        {
            lua.Push(key);
            lua.Push(item);
            lua.SetField();
        }
    }
}
