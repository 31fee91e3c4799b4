using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Counts the memory that scripts use, and limits it. A script that wants more gets the error "not enough memory".</summary>
static unsafe class LuaMemory
{
    static delegate* unmanaged[Cdecl, SuppressGCTransition]<nint, nint, nuint, nuint, nint> allocate;
    static nint data;
    static long used, allocated, limit;

    public static long Used => used;

    /// <summary>Number of bytes that have been allocated since the start, including those that are free again.</summary>
    public static long Allocated => allocated;

    public static void Watch(nint L, long mostBytes)
    {
        nint own;
        allocate = lua_getallocf(L, &own);
        (data, used, limit) = (own, 0, mostBytes);
        lua_setallocf(L, (delegate* unmanaged[Cdecl]<nint, nint, nuint, nuint, nint>)&Allocate, own);
    }

    /// <summary>
    /// Gives the state its own allocator back. Call this before the state closes, which otherwise doesn't free all of its memory.
    /// </summary>
    public static void Unwatch(nint L) => lua_setallocf(L, allocate, data);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint Allocate(nint data, nint block, nuint oldSize, nuint newSize)
    {
        var grown = (long)newSize - (long)oldSize;
        if (grown > 0)
        {
            if (used + grown > limit) return 0;
            allocated += grown;
        }
        var result = allocate(data, block, oldSize, newSize);
        if (result != 0 || newSize == 0) used += grown;
        return result;
    }
}
