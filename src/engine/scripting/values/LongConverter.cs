using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// Converts 64-bit integers. Lua numbers are doubles, which represent whole numbers exactly only up to 2^53. Greater values are 64-bit
/// integers of LuaJIT's ffi library in scripts. The fraction of a number is cut off, as in a C# cast.
/// </summary>
sealed class LongConverter<T> : LuaConverter<T> where T : struct, IBinaryInteger<T>, IMinMaxValue<T>
{
    /// <summary>Up to this value, 2^53, a double represents every whole number exactly.</summary>
    const double ExactLimit = 1L << 53;

    static readonly bool isSigned = typeof(T) == typeof(long);

    public override string Name => "whole 64-bit number";

    public override bool Fits(LuaStack lua, int index) => lua.Kind(index) switch
    {
        LuaKind.Number => IsInRange(lua.Number(index)),
        LuaKind.NativeData => true,
        _ => false,
    };

    public override T Read(LuaStack lua, int index)
    {
        if (lua.Kind(index) == LuaKind.NativeData) return ReadNative(lua, index);
        var number = lua.Number(index);
        return IsInRange(number) ? T.CreateTruncating(number) : throw lua.Expected(index, Name);
    }

    /// <summary>Pushes a number or, if it would lose digits, a 64-bit integer. A Lua function makes this integer from two halves.</summary>
    public override void Push(LuaStack lua, T value)
    {
        var number = double.CreateTruncating(value);
        if (Math.Abs(number) < ExactLimit)
        {
            lua.PushNumber(number);
            return;
        }
        var highHalf = value >> 32;
        var lowHalf = value & T.CreateTruncating(uint.MaxValue);
        lua.PushSlot(LuaSlot.JoinInteger);
        lua.PushNumber(double.CreateTruncating(highHalf));
        lua.PushNumber(double.CreateTruncating(lowHalf));
        lua_pushboolean(lua.L, isSigned ? 1 : 0);
        lua.CallPushed(argumentCount: 3);
    }

    /// <summary>
    /// Returns true when T can hold the integer part of the number. Numbers above <see cref="ExactLimit"/> are refused, because they may
    /// already have lost digits.
    /// </summary>
    static bool IsInRange(double number)
    {
        // Between -1 and 0, the integer part is 0, which unsigned types can hold, too.
        if (number <= -1 && !isSigned) return false;
        return Math.Abs(number) <= ExactLimit;
    }

    /// <summary>
    /// Reads a 64-bit integer of LuaJIT's ffi library. A Lua function splits it into two halves, because Lua's C interface cannot read it.
    /// </summary>
    T ReadNative(LuaStack lua, int index)
    {
        // Call the Lua function `splitInteger` with the value. It returns the two halves and whether the integer is signed.
        lua_pushvalue(lua.L, index);
        lua.PushSlot(LuaSlot.SplitInteger);
        lua_insert(lua.L, -2);
        lua.CallPushed(argumentCount: 1, resultCount: 3);
        if (lua.IsNil(-3)) throw lua.Expected(index, Name);
        var highHalf = (ulong)lua.Number(-3);
        var lowHalf = (ulong)lua.Number(-2);
        var isValueSigned = lua_toboolean(lua.L, -1) != 0;
        var bits = highHalf << 32 | lowHalf;
        lua_pop(lua.L, 3);
        // Up to long.MaxValue, signed and unsigned integers have the same bits. Other values would change between the two types, so refuse
        // them.
        var keepsValue = isValueSigned == isSigned || bits <= long.MaxValue;
        return keepsValue ? T.CreateTruncating(bits) : throw lua.Expected(index, Name);
    }
}
