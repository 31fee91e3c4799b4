using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Reads and writes the items of Lua tables that are used as lists. The first item has the number 1.</summary>
static class LuaItems
{
    /// <summary>
    /// Greatest number of nil items before the last item of a list. If a table has more, its keys are probably ids and not positions.
    /// </summary>
    const int MaxEmptyCount = 1000;

    /// <summary>Returns the number of items in a list. If T can be null, this includes nil items before the last item.</summary>
    public static int Count<T>(LuaStack lua, int index)
    {
        if (lua.Kind(index) != LuaKind.Table) throw lua.Expected(index, "table");
        var length = (int)lua_objlen(lua.L, index);
        if (!LuaConverter<T>.Instance.TakesNil) return length;
        // The length that Lua reports may end before any nil item, so look for the greatest position among all keys.
        var lastPosition = 0d;
        var filledCount = 0;
        // lua_next replaces the key on top of the stack with the next key of the table and its value. Nil stands before the first key.
        lua.PushNil();
        var keyIndex = lua.Count;
        while (lua_next(lua.L, index) != 0)
        {
            var position = lua.Kind(keyIndex) == LuaKind.Number ? lua.Number(keyIndex) : 0;
            var isListPosition = position >= 1 && position == Math.Floor(position);
            if (isListPosition)
            {
                lastPosition = Math.Max(lastPosition, position);
                filledCount++;
            }
            lua_settop(lua.L, keyIndex);
        }
        // With too many empty positions, the table is no list, and its keys are numbers such as ids. A list of that length would waste
        // memory.
        var emptyCount = lastPosition - filledCount;
        return emptyCount <= MaxEmptyCount ? (int)lastPosition : length;
    }

    /// <summary>Returns true when the value is nil or looks like a list of T. Only the first item is checked.</summary>
    public static bool Fit<T>(LuaStack lua, int index)
    {
        if (lua.IsNil(index)) return true;
        if (lua.Kind(index) != LuaKind.Table) return false;
        lua_rawgeti(lua.L, index, 1);
        var fits = lua.IsNil(-1) || lua.Fits<T>(lua.Count);
        lua_pop(lua.L, 1);
        return fits;
    }

    /// <summary>Reads the items of a list into a span, which has the length that <see cref="Count{T}"/> returned.</summary>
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

    /// <summary>Pushes a new table that contains the items.</summary>
    public static void Push<T>(LuaStack lua, ReadOnlySpan<T> items)
    {
        lua.PushTable(itemCount: items.Length, fieldCount: 0);
        var converter = LuaConverter<T>.Instance;
        for (var i = 0; i < items.Length; i++)
        {
            converter.Push(lua, items[i]);
            // The new table has room for all items, so this needs no Lua memory. If it did, a lack of memory would end the process here.
            lua_rawseti(lua.L, -2, i + 1);
        }
    }
}
