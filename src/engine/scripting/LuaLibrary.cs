using System.Globalization;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Loads LuaJIT and its native modules into the process.</summary>
public static unsafe partial class LuaLibrary
{
    /// <summary>
    /// The flags RTLD_NOW and RTLD_GLOBAL of dlopen. The second one makes the library's functions visible to the native modules.
    /// </summary>
    const int OpenFlags = 0x2 | 0x100;

    /// <summary>
    /// The flags MAP_PRIVATE, MAP_ANONYMOUS, MAP_NORESERVE and MAP_FIXED_NOREPLACE of mmap. They reserve an address range, if it is free.
    /// </summary>
    const int ReserveFlags = 0x2 | 0x20 | 0x4000 | 0x100000;

    /// <summary>Distance in bytes from its library within which LuaJIT can place compiled code.</summary>
    const long Reach = 1L << 30;

    /// <summary>Safety margin in bytes at both ends of the address range in which LuaJIT can place compiled code.</summary>
    const long Margin = 4L << 20;

    /// <summary>Size in bytes of the free address range that LuaJIT should find.</summary>
    const long RoomNeeded = 256L << 20;

    const int MaxTries = 40;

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
        var blockedGaps = new List<(nint Start, nint Length)>();
        for (var tries = 1; ; tries++)
        {
            library = Open("libluajit-5.1.so.2");
            var mappings = ReadMappings();
            var libraryAddress = (long)dlsym(library, "lua_newstate");
            if (tries == MaxTries || HasRoom(mappings, libraryAddress)) break;
            // Unload the library and reserve the addresses that it used, so that the next try gets other ones.
            var (gapStart, gapEnd) = GapAround(mappings, libraryAddress);
            dlclose(library);
            var start = (nint)gapStart;
            var length = (nint)(gapEnd - gapStart);
            var isBlocked = mmap(start, length, protection: 0, ReserveFlags, file: -1, offset: 0) == start;
            if (isBlocked) blockedGaps.Add((start, length));
        }
        foreach (var (start, length) in blockedGaps) munmap(start, length);
    }

    /// <summary>Loads a native module and returns the function with which Lua opens it.</summary>
    /// <param name="file">The module's library on Debian, where it is installed like any other library.</param>
    /// <param name="path">Path of the module in the folder for Lua modules, which most other systems use instead.</param>
    internal static delegate* unmanaged[Cdecl]<nint, int> Opener(string file, string path, string function)
    {
        var opener = dlsym(Open(file, $"/usr/lib64/lua/5.1/{path}", $"/usr/lib/lua/5.1/{path}"), function);
        if (opener == 0) throw new DllNotFoundException($"{file} has no function {function}.");
        return (delegate* unmanaged[Cdecl]<nint, int>)opener;
    }

    /// <summary>Loads the first of these native libraries that is installed.</summary>
    static nint Open(params ReadOnlySpan<string> files)
    {
        foreach (var file in files)
        {
            var handle = dlopen(file, OpenFlags);
            if (handle != 0) return handle;
        }
        throw new DllNotFoundException($"{string.Join(" or ", files)} can't be loaded: install its package.");
    }

    /// <summary>
    /// Returns all memory mappings of this process, sorted by address. Their lines look like "start-end flags ... /path".
    /// </summary>
    static List<Mapping> ReadMappings()
    {
        var mappings = new List<Mapping>();
        foreach (var line in File.ReadLines("/proc/self/maps"))
        {
            var dash = line.IndexOf('-');
            var space = line.IndexOf(' ');
            var slash = line.IndexOf('/');
            var start = long.Parse(line.AsSpan(0, dash), NumberStyles.HexNumber);
            var end = long.Parse(line.AsSpan(dash + 1, space - dash - 1), NumberStyles.HexNumber);
            mappings.Add(new(start, end, File: slash < 0 ? "" : line[slash..]));
        }
        return mappings;
    }

    /// <summary>
    /// Returns true when a large enough address range is free within 1 GB of the library, where LuaJIT can place compiled code.
    /// </summary>
    static bool HasRoom(List<Mapping> mappings, long libraryAddress)
    {
        var reachStart = libraryAddress - Reach + Margin;
        var reachEnd = libraryAddress + Reach - Margin;
        var previousEnd = 0L;
        foreach (var mapping in mappings)
        {
            var gapStart = Math.Max(previousEnd, reachStart);
            var gapEnd = Math.Min(mapping.Start, reachEnd);
            if (gapEnd - gapStart >= RoomNeeded) return true;
            previousEnd = mapping.End;
        }
        // The last mapping is near the end of the address space, so the space behind it is not checked.
        return false;
    }

    /// <summary>
    /// Returns the address range that becomes free when the library is unloaded: from the end of the mapping before it to the start of the
    /// one after it.
    /// </summary>
    static (long Start, long End) GapAround(List<Mapping> mappings, long libraryAddress)
    {
        var libraryFile = mappings.Find(mapping => mapping.Start <= libraryAddress && libraryAddress < mapping.End).File;
        var first = mappings.FindIndex(mapping => mapping.File == libraryFile);
        var last = mappings.FindLastIndex(mapping => mapping.File == libraryFile);
        return (mappings[first - 1].End, mappings[last + 1].Start);
    }

    /// <summary>A memory mapping of the process. The file is empty for mappings without one.</summary>
    readonly record struct Mapping(long Start, long End, string File);

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)] private static partial nint dlopen(string file, int flags);
    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)] private static partial nint dlsym(nint handle, string name);
    [LibraryImport("libc")] private static partial int dlclose(nint handle);
    [LibraryImport("libc")] private static partial nint mmap(nint address, nint length, int protection, int flags, int file, nint offset);
    [LibraryImport("libc")] private static partial int munmap(nint address, nint length);
}
