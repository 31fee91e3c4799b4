using System.Globalization;

namespace Trelm.Engine;

/// <summary>Texts, which keep every byte. A number is taken for its text, as everywhere in Lua.</summary>
sealed class TextConverter : LuaConverter<string>
{
    public override string Name => "string";

    public override bool Fits(LuaStack lua, int index) => lua.Kind(index) is LuaKind.String or LuaKind.Nil;

    public override string Read(LuaStack lua, int index) => lua.Kind(index) switch
    {
        LuaKind.String => LuaText.Decode(lua.Bytes(index)),
        // in Lua the conversion would happen in place, and allocate
        LuaKind.Number => lua.Number(index).ToString("G14", CultureInfo.InvariantCulture).Replace('E', 'e'),
        _ => throw lua.Expected(index, Name),
    };

    public override void Push(LuaStack lua, string? value)
    {
        if (value is null) lua.PushNil();
        else lua.PushBuffered(lua.State.Text.Fill(lua.L, value));
    }
}
