using System.Globalization;

namespace Trelm.Engine;

/// <summary>Converts strings, see <see cref="LuaText"/>. Scripts may pass a number instead of a string, as everywhere in Lua.</summary>
sealed class TextConverter : LuaConverter<string>
{
    public override string Name => "string";

    public override bool Fits(LuaStack lua, int index) => lua.Kind(index) is LuaKind.String or LuaKind.Nil;

    public override string Read(LuaStack lua, int index) => lua.Kind(index) switch
    {
        LuaKind.String => LuaText.Decode(lua.Bytes(index)),
        // Convert the number in .NET. Lua would allocate a string for it, and an error because of low memory would end the process here.
        LuaKind.Number => lua.Number(index).ToString("G14", CultureInfo.InvariantCulture).Replace('E', 'e'),
        _ => throw lua.Expected(index, Name),
    };

    public override void Push(LuaStack lua, string? value)
    {
        if (value is null) lua.PushNil();
        else lua.PushBuffered(lua.State.Text.Fill(lua.L, value));
    }
}
