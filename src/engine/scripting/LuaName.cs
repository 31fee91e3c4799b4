using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// A name that both host and scripts use, such as that of a field. The Lua string is made once and kept in the registry, because making a
/// string takes as long as a whole call.
/// </summary>
sealed class LuaName(string text)
{
    /// <summary>
    /// The Lua state that contains the string. After a restart of the scripts, the string is made again in the new state.
    /// </summary>
    LuaState? owner;

    int registryIndex;

    public void Push(LuaStack lua)
    {
        if (owner == lua.State) lua_rawgeti(lua.L, Registry, registryIndex);
        else MakeAndPush(lua);
    }

    public override string ToString() => text;

    void MakeAndPush(LuaStack lua)
    {
        lua.Push(text);
        registryIndex = lua.State.References.Keep(lua, -1);
        owner = lua.State;
    }
}
