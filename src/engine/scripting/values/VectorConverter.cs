using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Converts vectors, quaternions and colours, which are small Lua tables with named fields.</summary>
/// <param name="name">Name of the type in error messages.</param>
/// <param name="constructor">The Lua function that makes such a table. Its metatable is stored in the next slot.</param>
/// <param name="fields">The names of the table's fields, in the order in which the struct holds them.</param>
sealed unsafe class VectorConverter<T>(string name, LuaSlot constructor, params LuaSlot[] fields) : LuaConverter<T> where T : unmanaged
{
    public override string Name => name;

    /// <summary>Returns true for the Lua tables of this type, and for plain tables with the same fields.</summary>
    public override bool Fits(LuaStack lua, int index)
    {
        if (lua.Kind(index) != LuaKind.Table) return false;
        if (lua_getmetatable(lua.L, index) != 0)
        {
            // A table with a metatable only fits if this is the metatable of the type, which is stored in the slot after the constructor.
            lua.PushSlot(constructor + 1);
            var isSameMetatable = lua_rawequal(lua.L, -1, -2) != 0;
            lua_pop(lua.L, 2);
            return isSameMetatable;
        }
        // A plain table fits if it has all fields.
        foreach (var field in fields)
            if (!TryRead(lua, index, field, out _)) return false;
        return true;
    }

    /// <summary>Reads the fields of the table one after the other into the struct, which consists of floats only.</summary>
    public override T Read(LuaStack lua, int index)
    {
        T value = default;
        var components = (float*)&value;
        if (lua.Kind(index) != LuaKind.Table) throw lua.Expected(index, Name);
        for (var i = 0; i < fields.Length; i++)
            if (!TryRead(lua, index, fields[i], out components[i])) throw lua.Expected(index, Name);
        return value;
    }

    public override void Push(LuaStack lua, T value)
    {
        var components = (float*)&value;
        lua.PushSlot(constructor);
        for (var i = 0; i < fields.Length; i++) lua.PushNumber(components[i]);
        lua.CallPushed(fields.Length);
    }

    /// <summary>Reads a field of the table. Returns false if it is not a number.</summary>
    static bool TryRead(LuaStack lua, int index, LuaSlot field, out float value)
    {
        int isNumber;
        lua.PushSlot(field);
        // A negative index counts from the top of the stack, where the name of the field has just been added.
        lua_rawget(lua.L, index > 0 ? index : index - 1);
        value = (float)lua_tonumberx(lua.L, -1, &isNumber);
        lua_pop(lua.L, 1);
        return isNumber != 0;
    }
}
