using System.Globalization;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Loads LuaJIT and its native modules into the process.</summary>
public static unsafe partial class LuaLibrary
{
    const int Now = 0x2, Global = 0x100;
    const int PrivateAnonymousReserve = 0x2 | 0x20 | 0x4000 | 0x100000;
    const long Reach = 1L << 30, Margin = 4L << 20, RoomNeeded = 256L << 20;
    const int MostTries = 40;

    static nint library;

    /// <summary>
    /// Loads LuaJIT at an address with enough free memory nearby for its compiled code. Call this at the very start of the program, before
    /// graphics drivers and threads occupy that memory. Later calls do nothing.
    /// </summary>
    /// <remarks>
    /// LuaJIT can place compiled code only within 1 GB of its own library, and .NET may have reserved all addresses there. Then nothing is
    /// compiled, and every call from a script into the host takes a hundred times as long. So when the library has too little free memory
    /// around it, it is unloaded, the gap where it was is blocked, and it is loaded again at another address.
    /// </remarks>
    public static void Load()
    {
        if (library != 0) return;
        var blocked = new List<(nint Start, nint Length)>();
        for (var tries = 1; ; tries++)
        {
            // Open makes the functions of the library globally visible, because the native modules need to find its lua_* functions.
            library = Open("libluajit-5.1.so.2");
            var map = ReadMap();
            var code = (long)dlsym(library, "lua_newstate");
            if (tries == MostTries || HasRoom(map, code)) break;
            var (start, end) = GapAround(map, code);
            dlclose(library);
            if (mmap((nint)start, (nint)(end - start), 0, PrivateAnonymousReserve, -1, 0) == start) blocked.Add(((nint)start, (nint)(end - start)));
        }
        foreach (var (start, length) in blocked) munmap(start, length);
    }

    /// <summary>Returns the function with which Lua opens a native module.</summary>
    internal static delegate* unmanaged[Cdecl]<nint, int> Opener(string file, string function)
    {
        var opener = dlsym(Open(file), function);
        if (opener == 0) throw new DllNotFoundException($"{file} has no function {function}.");
        return (delegate* unmanaged[Cdecl]<nint, int>)opener;
    }

    static nint Open(string file)
    {
        var handle = dlopen(file, Now | Global);
        return handle != 0 ? handle : throw new DllNotFoundException($"{file} can't be loaded: install its package.");
    }

    static List<(long Start, long End, string File)> ReadMap()
    {
        var map = new List<(long, long, string)>();
        foreach (var line in File.ReadLines("/proc/self/maps"))
        {
            int dash = line.IndexOf('-'), space = line.IndexOf(' '), path = line.IndexOf('/');
            map.Add((long.Parse(line.AsSpan(0, dash), NumberStyles.HexNumber), long.Parse(line.AsSpan(dash + 1, space - dash - 1), NumberStyles.HexNumber),
                path < 0 ? "" : line[path..]));
        }
        return map;
    }

    static bool HasRoom(List<(long Start, long End, string File)> map, long code)
    {
        var free = 0L;
        foreach (var (start, end, _) in map)
        {
            if (Math.Min(start, code + Reach - Margin) - Math.Max(free, code - Reach + Margin) >= RoomNeeded) return true;
            free = end;
        }
        return false;
    }

    /// <summary>
    /// Returns the address range from the end of the memory mapping before the library to the start of the one behind it.
    /// </summary>
    static (long Start, long End) GapAround(List<(long Start, long End, string File)> map, long code)
    {
        var file = map.Find(part => part.Start <= code && code < part.End).File;
        return (map[map.FindIndex(part => part.File == file) - 1].End, map[map.FindLastIndex(part => part.File == file) + 1].Start);
    }

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)] private static partial nint dlopen(string file, int flags);
    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)] private static partial nint dlsym(nint handle, string name);
    [LibraryImport("libc")] private static partial int dlclose(nint handle);
    [LibraryImport("libc")] private static partial nint mmap(nint address, nint length, int protection, int flags, int file, nint offset);
    [LibraryImport("libc")] private static partial int munmap(nint address, nint length);
}
