using System.Runtime.InteropServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// A native buffer through which all strings go into Lua. The host writes the bytes here, and a protected call makes the Lua string from
/// them, because this may fail for lack of memory.
/// </summary>
sealed unsafe class LuaTextBuffer
{
    byte* bytes;
    int size;

    /// <summary>
    /// Allocates the buffer and stores its address in the registry. Call this after boot.lua, which writes to the same place.
    /// </summary>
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
