using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Reads and writes the items of Lua tables that are used as lists. The first item has the number 1.</summary>
static class LuaItems
{
    /// <summary>Greatest number of empty places in a list. In a table with more, the keys are probably ids and not places.</summary>
    const int MaxEmptyPlaces = 1000;

    /// <summary>Returns the number of items in a list. If T can be null, nil items in front of the last one count as well.</summary>
    public static int Count<T>(LuaStack lua, int index)
    {
        if (lua.Kind(index) != LuaKind.Table) throw lua.Expected(index, "table");
        var length = (int)lua_objlen(lua.L, index);
        if (!LuaConverter<T>.Instance.TakesNil) return length;
        // Lua's own length may end at any nil item, so look for the last item among all keys.
        var lastPlace = 0d;
        var filledCount = 0;
        // lua_next replaces the key on top of the stack by the next key and its value. It begins with nil.
        lua.PushNil();
        var keyIndex = lua.Count;
        while (lua_next(lua.L, index) != 0)
        {
            var place = lua.Kind(keyIndex) == LuaKind.Number ? lua.Number(keyIndex) : 0;
            var isPlaceInList = place >= 1 && place == Math.Floor(place);
            if (isPlaceInList)
            {
                lastPlace = Math.Max(lastPlace, place);
                filledCount++;
            }
            lua_settop(lua.L, keyIndex);
        }
        var emptyCount = lastPlace - filledCount;
        return emptyCount <= MaxEmptyPlaces ? (int)lastPlace : length;
    }

    /// <summary>True when the value looks like a list of T. Only the first item is checked.</summary>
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
            var itemIndex = lua.Count;
            try
            {
                var isNull = lua.IsNil(itemIndex) && converter.TakesNil;
                items[i] = isNull ? default! : converter.Read(lua, itemIndex)!;
            }
            catch (LuaArgumentException error) { throw error.Inside(index, $"at item {i + 1}"); }
            lua_settop(lua.L, itemIndex - 1);
        }
    }

    public static void Push<T>(LuaStack lua, ReadOnlySpan<T> items)
    {
        lua.PushSlot(LuaSlot.NewTable);
        lua.PushNumber(items.Length);
        lua.PushNumber(0);
        lua.CallPushed(2);
        var converter = LuaConverter<T>.Instance;
        for (var i = 0; i < items.Length; i++)
        {
            converter.Push(lua, items[i]);
            // The new table has room for all items, so setting one allocates nothing.
            lua_rawseti(lua.L, -2, i + 1);
        }
    }
}
