using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Counts the memory that scripts use, and limits it. A script that wants more gets the error "not enough memory".</summary>
static unsafe class LuaMemory
{
    /// <summary>The allocator that belongs to LuaJIT. <see cref="Allocate"/> only counts and calls this function.</summary>
    static delegate* unmanaged[Cdecl, SuppressGCTransition]<nint, nint, nuint, nuint, nint> originalAllocator;

    /// <summary>A pointer that LuaJIT's allocator expects with every call.</summary>
    static nint originalData;

    static long used;

    /// <summary>The sum of all allocations. It never decreases, unlike <see cref="used"/>.</summary>
    static long totalAllocated;

    /// <summary>The largest number of bytes that may be in use.</summary>
    static long limit;

    /// <summary>Number of bytes that are in use.</summary>
    public static long Used => used;

    /// <summary>Number of bytes that have been allocated since the start, including those that are free again.</summary>
    public static long Allocated => totalAllocated;

    /// <summary>Begins to count the memory of a new Lua state.</summary>
    public static void Watch(nint L, long maxBytes)
    {
        nint data;
        originalAllocator = lua_getallocf(L, &data);
        originalData = data;
        used = 0;
        limit = maxBytes;
        lua_setallocf(L, (delegate* unmanaged[Cdecl]<nint, nint, nuint, nuint, nint>)&Allocate, data);
    }

    /// <summary>
    /// Gives the Lua state its original allocator back. Without this, closing the state would not free all of its memory.
    /// </summary>
    public static void Unwatch(nint L) => lua_setallocf(L, originalAllocator, originalData);

    /// <summary>Allocates, resizes or frees a block of memory for Lua. Returns 0 if that would exceed the limit.</summary>
    /// <param name="oldSize">Size of the block until now. LuaJIT passes 0 for a new block.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint Allocate(nint data, nint block, nuint oldSize, nuint newSize)
    {
        var growth = (long)newSize - (long)oldSize;
        if (growth > 0)
        {
            if (used + growth > limit) return 0;
            totalAllocated += growth;
        }
        var result = originalAllocator(data, block, oldSize, newSize);
        var hasSucceeded = result != 0 || newSize == 0;
        if (hasSucceeded) used += growth;
        return result;
    }
}
