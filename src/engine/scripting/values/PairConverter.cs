using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// Converts pairs of whole numbers, which are tables with the fields x and y in Lua. The fraction of a field is cut off, as in a C# cast.
/// PERF: These pairs have a converter of their own, because maps pass thousands of them.
/// </summary>
sealed unsafe class PairConverter : LuaConverter<Int2>
{
    public override string Name => "pair of whole numbers";

    public override bool Fits(LuaStack lua, int index) => lua.Kind(index) == LuaKind.Table;

    public override Int2 Read(LuaStack lua, int index)
    {
        if (Fits(lua, index) && TryRead(lua, index, LuaSlot.X, out var x) && TryRead(lua, index, LuaSlot.Y, out var y)) return new(x, y);
        throw lua.Expected(index, Name);
    }

    public override void Push(LuaStack lua, Int2 value)
    {
        lua.PushSlot(LuaSlot.NewVector2);
        lua.PushNumber(value.X);
        lua.PushNumber(value.Y);
        lua.CallPushed(argumentCount: 2);
    }

    /// <summary>Reads a field of the table. Returns false if it is not a number in the range of an int.</summary>
    static bool TryRead(LuaStack lua, int index, LuaSlot field, out int value)
    {
        int isNumber;
        lua.PushSlot(field);
        // A negative index counts from the top of the stack, where the name of the field has just been added.
        lua_rawget(lua.L, index > 0 ? index : index - 1);
        var number = lua_tonumberx(lua.L, -1, &isNumber);
        lua_pop(lua.L, 1);
        value = (int)number;
        var isInRange = value == Math.Truncate(number);
        return isNumber != 0 && isInRange;
    }
}
