namespace Trelm.Engine;

/// <summary>Enums are numbers to the scripts; a constant's name is taken as well.</summary>
sealed class EnumConverter<T> : LuaConverter<T> where T : struct, Enum
{
    public override string Name => typeof(T).Name;

    public override bool Fits(LuaStack lua, int index) => lua.Kind(index) switch
    {
        LuaKind.Number => LuaConverter<long>.Instance.Fits(lua, index),
        LuaKind.String => TryParse(lua, index, out _),
        _ => false,
    };

    public override T Read(LuaStack lua, int index)
    {
        if (lua.Kind(index) == LuaKind.Number) return (T)Enum.ToObject(typeof(T), LuaConverter<long>.Instance.Read(lua, index));
        return lua.Kind(index) == LuaKind.String && TryParse(lua, index, out var value) ? value : throw lua.Expected(index, Name);
    }

    public override void Push(LuaStack lua, T value) => lua.PushNumber(Convert.ToInt64(value));

    static bool TryParse(LuaStack lua, int index, out T value) => Enum.TryParse(LuaText.Decode(lua.Bytes(index)), out value);
}
