using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Converts booleans. Lua treats every value except nil and false as true, but only real booleans are accepted here.</summary>
sealed class BoolConverter : LuaConverter<bool>
{
    public override string Name => "boolean";

    public override bool Fits(LuaStack lua, int index) => lua.Kind(index) == LuaKind.Boolean;

    public override bool Read(LuaStack lua, int index) =>
        Fits(lua, index) ? lua_toboolean(lua.L, index) != 0 : throw lua.Expected(index, Name);

    public override void Push(LuaStack lua, bool value) => lua_pushboolean(lua.L, value ? 1 : 0);
}
