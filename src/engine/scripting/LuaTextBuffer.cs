using System.Runtime.InteropServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Native memory on the way of every text into Lua, which copies it from there inside a protected call.</summary>
sealed unsafe class LuaTextBuffer
{
    byte* bytes;
    int size;

    /// <summary>Once boot.lua has laid out the registry.</summary>
    public void Attach(nint L) => Grow(L, 64 << 10);

    public int Fill(nint L, string text)
    {
        if (LuaText.MostBytes(text) > size) Grow(L, LuaText.MostBytes(text));
        return LuaText.Encode(text, new(bytes, size));
    }

    public int Fill(nint L, ReadOnlySpan<byte> data)
    {
        if (data.Length > size) Grow(L, data.Length);
        data.CopyTo(new(bytes, size));
        return data.Length;
    }

    public void Free() => NativeMemory.Free(bytes);

    void Grow(nint L, int wanted)
    {
        bytes = (byte*)NativeMemory.Realloc(bytes, (nuint)wanted);
        size = wanted;
        lua_pushlightuserdata(L, bytes);
        lua_rawseti(L, Registry, (int)LuaSlot.TextBuffer);
    }
}
