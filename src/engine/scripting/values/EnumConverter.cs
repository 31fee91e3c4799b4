using System.Runtime.CompilerServices;

namespace Trelm.Engine;

/// <summary>Converts enums, which are numbers in Lua. Scripts may pass the name of a constant instead.</summary>
sealed class EnumConverter<T, TNumber> : LuaConverter<T> where T : struct, Enum where TNumber : struct
{
    public override string Name => typeof(T).Name;

    public override bool Fits(LuaStack lua, int index) =>
        lua.Kind(index) == LuaKind.String ? TryParse(lua, index, out _) : lua.Fits<TNumber>(index);

    public override T Read(LuaStack lua, int index) => lua.Kind(index) switch
    {
        LuaKind.Number => Unsafe.BitCast<TNumber, T>(lua.Get<TNumber>(index)),
        LuaKind.String when TryParse(lua, index, out var value) => value,
        _ => throw lua.Expected(index, Name),
    };

    public override void Push(LuaStack lua, T value) => lua.Push(Unsafe.BitCast<T, TNumber>(value));

    static bool TryParse(LuaStack lua, int index, out T value) => Enum.TryParse(LuaText.Decode(lua.Bytes(index)), out value);
}
