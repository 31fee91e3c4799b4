namespace Trelm.Engine;

/// <summary>
/// Converts all types of numbers that fit into a double. A number that is out of range or has a fraction is an error where a whole number
/// is expected; it is never cut off.
/// </summary>
sealed class NumberConverter<T> : LuaConverter<T> where T : struct, INumber<T>
{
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

    static bool IsEqual(T value, double number) => double.CreateTruncating(value) == number;
}
