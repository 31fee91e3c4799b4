namespace Trelm.Engine;

/// <summary>Converts byte arrays, which are strings in Lua.</summary>
sealed class BytesConverter : LuaConverter<byte[]>
{
    public override string Name => "string";

    public override bool Fits(LuaStack lua, int index) => lua.Kind(index) is LuaKind.String or LuaKind.Nil;

    public override byte[] Read(LuaStack lua, int index) =>
        lua.Kind(index) == LuaKind.String ? lua.Bytes(index).ToArray() : throw lua.Expected(index, Name);

    public override void Push(LuaStack lua, byte[]? value)
    {
        if (value is null) lua.PushNil();
        else lua.PushBuffered(lua.State.Text.Fill(lua.L, value));
    }
}
