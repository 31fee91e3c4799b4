using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Converts script tables and functions to references, so that the host uses the original and not a copy.</summary>
sealed class ReferenceConverter<T> : LuaConverter<T> where T : LuaReference
{
    static readonly bool isTable = typeof(T) == typeof(LuaTable);

    public override string Name => isTable ? "table" : "function";

    public override bool Fits(LuaStack lua, int index)
    {
        var expectedKind = isTable ? LuaKind.Table : LuaKind.Function;
        return lua.Kind(index) == expectedKind || lua.IsNil(index);
    }

    public override T Read(LuaStack lua, int index)
    {
        if (lua.IsNil(index) || !Fits(lua, index)) throw lua.Expected(index, Name);
        var id = lua.State.References.Keep(lua, index);
        return isTable ? (T)(object)new LuaTable(lua.State, id) : (T)(object)new LuaFunction(lua.State, id);
    }

    public override void Push(LuaStack lua, T? value)
    {
        if (value is null) lua.PushNil();
        else lua_rawgeti(lua.L, Registry, value.Id);
    }
}
