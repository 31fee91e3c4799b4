namespace Trelm.Engine;

/// <summary>Every kind of number that a double holds. Whole ones are never cut or wrapped.</summary>
sealed class NumberConverter<T> : LuaConverter<T> where T : struct, INumber<T>
{
    static readonly bool isWhole = typeof(T) != typeof(float) && typeof(T) != typeof(double);

    public override string Name => isWhole ? $"whole number of type {typeof(T).Name}" : "number";

    public override bool Fits(LuaStack lua, int index) =>
        lua.Kind(index) == LuaKind.Number && (!isWhole || double.CreateTruncating(T.CreateSaturating(lua.Number(index))) == lua.Number(index));

    public override T Read(LuaStack lua, int index)
    {
        var number = lua.Number(index);
        var value = T.CreateSaturating(number);
        return !isWhole || double.CreateTruncating(value) == number ? value : throw lua.Expected(index, Name);
    }

    public override void Push(LuaStack lua, T value) => lua.PushNumber(double.CreateTruncating(value));
}
