using System.Runtime.InteropServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// A native buffer through which all strings go into Lua. The host writes the bytes into the buffer, and a Lua function makes the string
/// from them. The host does not make the string itself, because that can fail when memory runs out.
/// </summary>
sealed unsafe class LuaTextBuffer
{
    byte* bytes;
    int size;

    /// <summary>
    /// Allocates the buffer for a new Lua state. Call this after boot.lua has run, because boot.lua overwrites the address in the registry.
    /// </summary>
    public void Attach(nint L) => Grow(L, 64 << 10);

    /// <summary>Writes a text into the buffer and returns its number of bytes.</summary>
    public int Fill(nint L, string text)
    {
        var maxLength = LuaText.MaxByteCount(text);
        if (maxLength > size) Grow(L, maxLength);
        return LuaText.Encode(text, new(bytes, size));
    }

    /// <summary>Writes bytes into the buffer and returns their number.</summary>
    public int Fill(nint L, ReadOnlySpan<byte> data)
    {
        if (data.Length > size) Grow(L, data.Length);
        data.CopyTo(new(bytes, size));
        return data.Length;
    }

    public void Free() => NativeMemory.Free(bytes);

    /// <summary>Resizes the buffer, and stores its new address in the Lua registry.</summary>
    void Grow(nint L, int newSize)
    {
        bytes = (byte*)NativeMemory.Realloc(bytes, (nuint)newSize);
        size = newSize;
        lua_pushlightuserdata(L, bytes);
        lua_rawseti(L, Registry, (int)LuaSlot.TextBuffer);
    }
}
