using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>The functions of LuaJIT's C interface that the engine uses.</summary>
/// <remarks>
/// A Lua error cannot pass through managed code: it ends the process. So while the game runs, all Lua code runs inside
/// <see cref="lua_pcall"/>, which catches errors. So does everything that allocates Lua memory, because this fails when memory runs out.
/// </remarks>
static unsafe class NativeLua
{
    /// <summary>Name of the LuaJIT library. <see cref="LuaLibrary"/> has to load it before the first call.</summary>
    const string Library = "libluajit-5.1.so.2";

    public const int Registry = -10000;
    public const int OutOfMemory = 4;

    [DllImport(Library)] public static extern nint luaL_newstate();
    [DllImport(Library)] public static extern void luaL_openlibs(nint L);
    [DllImport(Library)] public static extern void lua_close(nint L);
    [DllImport(Library)] public static extern nint lua_atpanic(nint L, delegate* unmanaged[Cdecl]<nint, int> function);
    [DllImport(Library)]
    public static extern delegate* unmanaged[Cdecl, SuppressGCTransition]<nint, nint, nuint, nuint, nint> lua_getallocf(nint L, nint* data);
    [DllImport(Library)] public static extern void lua_setallocf(nint L, void* allocate, nint data);
    [DllImport(Library)] public static extern int luaL_loadbuffer(nint L, byte* text, nuint length, byte* name);
    [DllImport(Library)] public static extern int lua_pcall(nint L, int arguments, int results, int handler);
    [DllImport(Library)] public static extern void lua_pushcclosure(nint L, delegate* unmanaged[Cdecl]<nint, int> function, int upvalues);
    [DllImport(Library)] public static extern void lua_pushlightuserdata(nint L, void* pointer);

    // PERF: The following functions never allocate, never run a finaliser, and never fail while the stack has room. So they need no GC
    // transition, which makes the calls faster.
    [DllImport(Library), SuppressGCTransition] public static extern int lua_gettop(nint L);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_settop(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern LuaKind lua_type(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern double lua_tonumberx(nint L, int index, int* isNumber);
    [DllImport(Library), SuppressGCTransition] public static extern int lua_toboolean(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern nint lua_touserdata(nint L, int index);
    /// <summary>Only for strings. A number would be converted to a string in its place, which allocates Lua memory.</summary>
    [DllImport(Library), SuppressGCTransition] public static extern byte* lua_tolstring(nint L, int index, nuint* length);
    /// <summary>Only for tables and strings. A number would be converted to a string in its place, which allocates Lua memory.</summary>
    [DllImport(Library), SuppressGCTransition] public static extern nuint lua_objlen(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_pushnumber(nint L, double value);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_pushboolean(nint L, int value);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_pushnil(nint L);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_pushvalue(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_insert(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_remove(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_rawget(nint L, int table);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_rawgeti(nint L, int table, int key);
    /// <summary>Only for a key for which the table has room already: growing the table allocates Lua memory.</summary>
    [DllImport(Library), SuppressGCTransition] public static extern void lua_rawseti(nint L, int table, int key);
    /// <summary>Only for a key for which the table has room already: growing the table allocates Lua memory.</summary>
    [DllImport(Library), SuppressGCTransition] public static extern void lua_rawset(nint L, int table);
    /// <summary>Pushes the metatable of a value and returns 1. Without a metatable, pushes nothing and returns 0.</summary>
    [DllImport(Library), SuppressGCTransition] public static extern int lua_getmetatable(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern int lua_rawequal(nint L, int a, int b);
    [DllImport(Library), SuppressGCTransition] public static extern int lua_next(nint L, int table);

    /// <summary>Removes this number of values from the top of the stack.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static void lua_pop(nint L, int count) => lua_settop(L, -count - 1);
}
