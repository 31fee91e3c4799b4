using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Counts what the scripts allocate and refuses more than a limit, which they see as the error "not enough memory".</summary>
static unsafe class LuaMemory
{
    static delegate* unmanaged[Cdecl, SuppressGCTransition]<nint, nint, nuint, nuint, nint> allocate;
    static nint data;
    static long used, allocated, limit;

    public static long Used => used;

    /// <summary>All that was ever asked for, also what has been freed since.</summary>
    public static long Allocated => allocated;

    public static void Watch(nint L, long mostBytes)
    {
        nint own;
        allocate = lua_getallocf(L, &own);
        (data, used, limit) = (own, 0, mostBytes);
        lua_setallocf(L, (delegate* unmanaged[Cdecl]<nint, nint, nuint, nuint, nint>)&Allocate, own);
    }

    /// <summary>Before the state closes: only under its own allocator it gives back all of its memory.</summary>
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
