using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Converts vectors, quaternions and colours, which are small Lua tables with named fields.</summary>
sealed unsafe class VectorConverter<T>(string name, LuaSlot maker, params LuaSlot[] fields) : LuaConverter<T> where T : unmanaged
{
    public override string Name => name;

    public override bool Fits(LuaStack lua, int index)
    {
        if (lua.Kind(index) != LuaKind.Table) return false;
        if (lua_getmetatable(lua.L, index) != 0)
        {
            // The table has a metatable. Only the metatable of this type, which is stored behind the constructor, makes it fit.
            lua.PushShared(maker + 1);
            var same = lua_rawequal(lua.L, -1, -2) != 0;
            lua_settop(lua.L, -3);
            return same;
        }
        foreach (var field in fields)
            if (!TryRead(lua, index, field, out _)) return false;
        return true;
    }

    public override T Read(LuaStack lua, int index)
    {
        T value = default;
        if (lua.Kind(index) != LuaKind.Table) throw lua.Expected(index, Name);
        for (var i = 0; i < fields.Length; i++)
            if (!TryRead(lua, index, fields[i], out ((float*)&value)[i])) throw lua.Expected(index, Name);
        return value;
    }

    public override void Push(LuaStack lua, T value)
    {
        lua.PushShared(maker);
        for (var i = 0; i < fields.Length; i++) lua.PushNumber(((float*)&value)[i]);
        lua.Make(fields.Length);
    }

    static bool TryRead(LuaStack lua, int index, LuaSlot field, out float value)
    {
        int isNumber;
        lua.PushShared(field);
        lua_rawget(lua.L, index > 0 ? index : index - 1);
        value = (float)lua_tonumberx(lua.L, -1, &isNumber);
        lua_settop(lua.L, -2);
        return isNumber != 0;
    }
}
