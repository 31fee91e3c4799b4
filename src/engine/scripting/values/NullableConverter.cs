namespace Trelm.Engine;

/// <summary>Converts nullable structs, for which scripts use nil.</summary>
sealed class NullableConverter<T> : LuaConverter<T?> where T : struct
{
    public override string Name => LuaConverter<T>.Instance.Name;

    public override bool Fits(LuaStack lua, int index) => lua.IsNil(index) || lua.Fits<T>(index);

    public override T? Read(LuaStack lua, int index) => lua.IsNil(index) ? null : lua.Get<T>(index);

    public override void Push(LuaStack lua, T? value)
    {
        if (value is { } present) lua.Push(present);
        else lua.PushNil();
    }
}
