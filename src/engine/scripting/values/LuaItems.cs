using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>The items of a script table from 1 on.</summary>
static class LuaItems
{
    public static int Count(LuaStack lua, int index) =>
        lua.Kind(index) == LuaKind.Table ? (int)lua_objlen(lua.L, index) : throw lua.Expected(index, "table");

    /// <summary>Judges a list by its first item.</summary>
    public static bool Fit<T>(LuaStack lua, int index)
    {
        if (lua.IsNil(index)) return true;
        if (lua.Kind(index) != LuaKind.Table) return false;
        lua_rawgeti(lua.L, index, 1);
        var fits = lua.IsNil(-1) || lua.Fits<T>(lua.Count);
        lua_settop(lua.L, -2);
        return fits;
    }

    public static void Read<T>(LuaStack lua, int index, Span<T> items)
    {
        var converter = LuaConverter<T>.Instance;
        for (var i = 0; i < items.Length; i++)
        {
            lua_rawgeti(lua.L, index, i + 1);
            var at = lua.Count;
            try { items[i] = lua.IsNil(at) && converter.TakesNil ? default! : converter.Read(lua, at)!; }
            catch (LuaArgumentException problem) { throw problem.Inside(index, $"at item {i + 1}"); }
            lua_settop(lua.L, at - 1);
        }
    }

    public static void Push<T>(LuaStack lua, ReadOnlySpan<T> items)
    {
        lua.PushShared(LuaSlot.NewTable);
        lua.PushNumber(items.Length);
        lua.PushNumber(0);
        lua.Make(2);
        var converter = LuaConverter<T>.Instance;
        for (var i = 0; i < items.Length; i++)
        {
            converter.Push(lua, items[i]);
            // the table has the room already
            lua_rawseti(lua.L, -2, i + 1);
        }
    }
}
