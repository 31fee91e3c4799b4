namespace Trelm.Engine;

/// <summary>
/// Converts all number types that fit into a double. Where an integer is expected, the fraction of a number is cut off, as in a C# cast. A
/// number out of range is an error.
/// </summary>
sealed class NumberConverter<T> : LuaConverter<T> where T : struct, INumber<T>
{
    /// <summary>True if T is an integer type.</summary>
    static readonly bool isWhole = typeof(T) != typeof(float) && typeof(T) != typeof(double);

    public override string Name => isWhole ? $"whole number of type {typeof(T).Name}" : "number";

    public override bool Fits(LuaStack lua, int index)
    {
        if (lua.Kind(index) != LuaKind.Number) return false;
        if (!isWhole) return true;
        var number = lua.Number(index);
        return IsIntegerPart(T.CreateSaturating(number), number);
    }

    public override T Read(LuaStack lua, int index)
    {
        var number = lua.Number(index);
        var value = T.CreateSaturating(number);
        var isAccepted = !isWhole || IsIntegerPart(value, number);
        return isAccepted ? value : throw lua.Expected(index, Name);
    }

    public override void Push(LuaStack lua, T value) => lua.PushNumber(double.CreateTruncating(value));

    /// <summary>Returns true when the converted value is the integer part of the number, which means that the number is in range.</summary>
    static bool IsIntegerPart(T value, double number) => double.CreateTruncating(value) == Math.Truncate(number);
}
