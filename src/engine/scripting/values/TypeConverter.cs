using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Converts values of the type Type. In scripts, a class is the table that contains its static members.</summary>
sealed class TypeConverter : LuaConverter<Type>
{
    public override string Name => "class";

    public override bool Fits(LuaStack lua, int index) => lua.IsNil(index) || Find(lua, index) is not null;

    public override Type Read(LuaStack lua, int index) => Find(lua, index) ?? throw lua.Expected(index, Name);

    public override void Push(LuaStack lua, Type? value)
    {
        lua.PushSlot(LuaSlot.ClassTables);
        lua_rawgeti(lua.L, -1, value is null ? 0 : lua.State.Classes.IdOf(value));
        lua_remove(lua.L, -2);
    }

    /// <summary>Returns the host class to which a table of static members belongs, or null for other values.</summary>
    static Type? Find(LuaStack lua, int index)
    {
        if (lua.Kind(index) != LuaKind.Table) return null;
        // Look up the id of the class in the Lua table `classIds`, whose keys are the tables of the classes.
        lua_pushvalue(lua.L, index);
        lua.PushSlot(LuaSlot.ClassIds);
        lua_insert(lua.L, -2);
        lua_rawget(lua.L, -2);
        var type = lua.IsNil(-1) ? null : lua.State.Classes.TypeOf((int)lua.Number(-1));
        lua_pop(lua.L, 2);
        return type;
    }
}
