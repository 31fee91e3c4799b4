using System.Text;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// Prepares a new Lua state by running the Lua files that are embedded in the engine. They define the functions that the host needs, and
/// the modules that scripts expect besides Lua's standard library.
/// </summary>
static unsafe class LuaBoot
{
    static readonly byte[] boot = Read("boot.lua");
    static readonly byte[] vectors = Read("vectors.lua");
    static readonly byte[] structModule = Read("struct.lua");
    static readonly byte[] nativeModules = Read("modules.lua");

    /// <summary>Runs all embedded files in a new Lua state.</summary>
    public static void Run(nint L)
    {
        // The arguments have the order in which boot.lua names them in its first line.
        Load(L, boot);
        lua_pushlightuserdata(L, LuaCallbacks.Failed);
        lua_pushcclosure(L, &LuaCallbacks.TakeError, upvalues: 0);
        lua_pushcclosure(L, &LuaCallbacks.ReleaseObject, upvalues: 0);
        lua_pushcclosure(L, &LuaCallbacks.Describe, upvalues: 0);
        lua_pushcclosure(L, &LuaCallbacks.AreEqual, upvalues: 0);
        lua_pushcclosure(L, &LuaCallbacks.IsAlive, upvalues: 0);
        lua_pushcclosure(L, &LuaCallbacks.ReadScript, upvalues: 0);
        Call(L, argumentCount: 7);

        // Define the vector classes. The script stores their constructors and metatables in the registry, beginning at this slot.
        Load(L, vectors);
        lua_pushvalue(L, Registry);
        lua_pushnumber(L, (int)LuaSlot.NewVector2);
        Call(L, argumentCount: 2);

        // Add the struct module. It needs the ffi library, which boot.lua has stored under RawMemory and hidden from other scripts.
        Load(L, structModule);
        lua_rawgeti(L, Registry, (int)LuaSlot.RawMemory);
        Call(L, argumentCount: 1);

        // Pass the functions that open the native modules. The script lets other scripts load these modules by `require`.
        Load(L, nativeModules);
        lua_pushvalue(L, Registry);
        lua_pushcclosure(L, LuaLibrary.Opener("liblua5.1-lpeg.so.2", "lpeg.so", "luaopen_lpeg"), upvalues: 0);
        lua_pushcclosure(L, LuaLibrary.Opener("liblua5.1-socket.so.2", "socket/core.so", "luaopen_socket_core"), upvalues: 0);
        lua_pushcclosure(L, LuaLibrary.Opener("liblua5.1-mime.so.2", "mime/core.so", "luaopen_mime_core"), upvalues: 0);
        Call(L, argumentCount: 4);
    }

    /// <summary>Compiles a script and pushes it as a function.</summary>
    static void Load(nint L, byte[] script)
    {
        fixed (byte* text = script, name = "=boot"u8)
            if (luaL_loadbuffer(L, text, (nuint)script.Length, name) != 0) Fail(L);
    }

    /// <summary>Calls the function that was pushed, followed by its arguments.</summary>
    static void Call(nint L, int argumentCount)
    {
        if (lua_pcall(L, argumentCount, results: 0, handler: 0) != 0) Fail(L);
    }

    /// <summary>Reads an embedded file.</summary>
    static byte[] Read(string name)
    {
        using var stream = typeof(LuaBoot).Assembly.GetManifestResourceStream("scripting/" + name)
            ?? throw new FileNotFoundException($"The engine was built without {name}.");
        var bytes = new byte[stream.Length];
        stream.ReadExactly(bytes);
        return bytes;
    }

    /// <summary>Throws the error that Lua has pushed.</summary>
    static void Fail(nint L)
    {
        nuint length;
        var message = lua_tolstring(L, -1, &length);
        throw new InvalidOperationException($"A new Lua state failed to start: {Encoding.UTF8.GetString(message, (int)length)}");
    }
}
