namespace Trelm.Engine;

/// <summary>
/// Converts all number types that fit into a double. Where a whole number is expected, a number with a fraction or out of range is an
/// error.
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
        return IsEqual(T.CreateSaturating(number), number);
    }

    public override T Read(LuaStack lua, int index)
    {
        var number = lua.Number(index);
        var value = T.CreateSaturating(number);
        var isAccepted = !isWhole || IsEqual(value, number);
        return isAccepted ? value : throw lua.Expected(index, Name);
    }

    public override void Push(LuaStack lua, T value) => lua.PushNumber(double.CreateTruncating(value));

    /// <summary>Returns true when the conversion to T has not changed the number.</summary>
    static bool IsEqual(T value, double number) => double.CreateTruncating(value) == number;
}
