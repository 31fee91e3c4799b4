using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// The name of a field that the host reads or writes again and again. PERF: Making a Lua string takes as long as a whole call, so the
/// string is made once and kept in the Lua registry.
/// </summary>
sealed class LuaName(string text)
{
    /// <summary>
    /// The Lua state for which the string was made. When scripts restart in a new state, the string has to be made again.
    /// </summary>
    LuaState? owner;

    /// <summary>Index of the string in the Lua registry.</summary>
    int registryIndex;

    /// <summary>Pushes the name to the Lua stack.</summary>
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
