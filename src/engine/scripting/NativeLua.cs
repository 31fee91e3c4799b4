using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>The C interface of LuaJIT, as far as it is used.</summary>
/// <remarks>
/// An error raised inside one of these calls can't unwind managed frames: it ends the process. So only <see cref="lua_pcall"/> runs Lua code,
/// and whatever allocates in the Lua heap goes through it as well.
/// </remarks>
static unsafe class NativeLua
{
    /// <summary>Must be in memory already, see <see cref="LuaLibrary"/>.</summary>
    const string Library = "libluajit-5.1.so.2";

    public const int Registry = -10000;
    public const int OutOfMemory = 4;

    [DllImport(Library)] public static extern nint luaL_newstate();
    [DllImport(Library)] public static extern void luaL_openlibs(nint L);
    [DllImport(Library)] public static extern void lua_close(nint L);
    [DllImport(Library)] public static extern nint lua_atpanic(nint L, delegate* unmanaged[Cdecl]<nint, int> function);
    [DllImport(Library)] public static extern delegate* unmanaged[Cdecl, SuppressGCTransition]<nint, nint, nuint, nuint, nint> lua_getallocf(nint L, nint* data);
    [DllImport(Library)] public static extern void lua_setallocf(nint L, void* allocate, nint data);
    [DllImport(Library)] public static extern int luaL_loadbuffer(nint L, byte* text, nuint length, byte* name);
    [DllImport(Library)] public static extern int lua_pcall(nint L, int arguments, int results, int handler);
    [DllImport(Library)] public static extern void lua_pushcclosure(nint L, delegate* unmanaged[Cdecl]<nint, int> function, int upvalues);
    [DllImport(Library)] public static extern void lua_pushlightuserdata(nint L, void* pointer);

    // These never allocate, never raise (given room on the stack) and never run a finaliser: no transition needed.
    [DllImport(Library), SuppressGCTransition] public static extern int lua_gettop(nint L);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_settop(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern LuaKind lua_type(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern double lua_tonumberx(nint L, int index, int* isNumber);
    [DllImport(Library), SuppressGCTransition] public static extern int lua_toboolean(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern nint lua_touserdata(nint L, int index);
    /// <summary>On a string only: a number would be converted in place, which allocates.</summary>
    [DllImport(Library), SuppressGCTransition] public static extern byte* lua_tolstring(nint L, int index, nuint* length);
    /// <summary>On a table or a string only.</summary>
    [DllImport(Library), SuppressGCTransition] public static extern nuint lua_objlen(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_pushnumber(nint L, double value);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_pushboolean(nint L, int value);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_pushnil(nint L);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_pushvalue(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_insert(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_remove(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_rawget(nint L, int table);
    [DllImport(Library), SuppressGCTransition] public static extern void lua_rawgeti(nint L, int table, int key);
    /// <summary>Only into room that the table already has.</summary>
    [DllImport(Library), SuppressGCTransition] public static extern void lua_rawseti(nint L, int table, int key);
    /// <summary>Only into room that the table already has.</summary>
    [DllImport(Library), SuppressGCTransition] public static extern void lua_rawset(nint L, int table);
    [DllImport(Library), SuppressGCTransition] public static extern int lua_getmetatable(nint L, int index);
    [DllImport(Library), SuppressGCTransition] public static extern int lua_rawequal(nint L, int a, int b);
    [DllImport(Library), SuppressGCTransition] public static extern int lua_next(nint L, int table);
}
