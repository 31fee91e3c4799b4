using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// A name that both host and scripts use, such as that of a field. The Lua string is made once and kept in the registry, because making a
/// string takes as long as a whole call.
/// </summary>
sealed class LuaName(string text)
{
    LuaState? keeper;
    int place;

    public void Push(LuaStack lua)
    {
        if (keeper == lua.State) lua_rawgeti(lua.L, Registry, place);
        else Make(lua);
    }

    public override string ToString() => text;

    void Make(LuaStack lua)
    {
        lua.Push(text);
        place = lua.State.References.Keep(lua, -1);
        keeper = lua.State;
    }
}
