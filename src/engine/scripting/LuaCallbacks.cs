using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// The host functions that boot.lua and LuaJIT call. None of them may throw, because an exception cannot pass through native code.
/// </summary>
/// <remarks>
/// A callback must not end with a call of a native function that is marked with SuppressGCTransition. After such a call, .NET checks
/// whether garbage has to be collected. At the end of a callback, this check leaves the thread in a wrong state, and the next callback ends
/// the process. So some callbacks only call another method, which is never inlined. The generated wrappers do the same.
/// </remarks>
static unsafe class LuaCallbacks
{
    /// <summary>A unique address that host functions return to their Lua wrapper to report a failure.</summary>
    public static readonly void* Failed = NativeMemory.Alloc(1);

    /// <summary>
    /// Ends the process with a message. LuaJIT calls this after an error outside of every protected call, and would otherwise end the
    /// process without one.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Panic(nint L)
    {
        var message = "";
        if (lua_type(L, -1) == LuaKind.String)
        {
            nuint length;
            var bytes = lua_tolstring(L, -1, &length);
            message = LuaText.Decode(new(bytes, (int)length));
        }
        Environment.FailFast($"Lua error outside a protected call: {message}");
        return 0;
    }

    /// <summary>
    /// Returns the message of the last host error, and the level for Lua's function error: 1 adds the position in the script, 0 doesn't.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int TakeError(nint L) => PushError(L);

    /// <summary>
    /// Pushes the message of the last exception in the host, and the level for Lua's function error. If there is no memory for the message,
    /// pushes nil instead.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static int PushError(nint L)
    {
        var lua = LuaStack.Enter(L);
        var (message, addPosition) = lua.State.Errors.Take();
        try { lua.Push(message); }
        catch (LuaException) { lua_pushnil(L); }
        lua_pushnumber(L, addPosition ? 1 : 0);
        return 2;
    }

    /// <summary>Called by Lua's garbage collector when it frees the value of a host object.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int ReleaseObject(nint L) => Release(L);

    /// <summary>Forgets the Lua value of a host object, which Lua is about to free.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static int Release(nint L)
    {
        LuaState.Current!.Objects.Release(lua_touserdata(L, 1));
        return 0;
    }

    /// <summary>Returns the text of a host object for the Lua function tostring.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Describe(nint L)
    {
        var lua = LuaStack.Enter(L);
        try
        {
            lua.Push(lua.State.Objects.Get(L, 1)?.ToString() ?? "destroyed object");
            return 1;
        }
        catch (Exception exception) { return lua.Fail(exception, "tostring(object)"); }
    }

    /// <summary>
    /// Compares two different host objects for the Lua operator ==. Equal structs are equal, and so are any two destroyed objects.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int AreEqual(nint L) => PushEqual(L);

    /// <summary>Pushes whether two host objects are equal. If the comparison throws an exception, logs it and pushes false.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static int PushEqual(nint L)
    {
        var objects = LuaState.Current!.Objects;
        var areEqual = false;
        try { areEqual = Equals(objects.Get(L, 1), objects.Get(L, 2)); }
        catch (Exception exception) { Log.Exception(exception); }
        lua_pushboolean(L, areEqual ? 1 : 0);
        return 1;
    }

    /// <summary>Returns whether a host object still exists.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int IsAlive(nint L) => PushAlive(L);

    /// <summary>Pushes whether a host object still exists.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static int PushAlive(nint L)
    {
        var target = LuaState.Current!.Objects.Get(L, 1);
        lua_pushboolean(L, target is null ? 0 : 1);
        return 1;
    }

    /// <summary>Returns the source text of a script and its name for error messages, or nothing if the script is not found.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int ReadScript(nint L)
    {
        var lua = LuaStack.Enter(L);
        try
        {
            var name = lua.Get<string>(1);
            if (lua.State.Loader.Read(name, out var chunkName) is not { } script) return 0;
            lua.Push(script);
            lua.Push(chunkName);
            return 2;
        }
        catch (Exception exception) { return lua.Fail(exception, "require(name)"); }
    }
}
