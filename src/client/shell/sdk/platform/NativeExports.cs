using System.Reflection;
using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>The exported functions of a native library. Each is looked up by name on first use.</summary>
/// <remarks>
/// If the library is missing from the program's folder, a stand-in is used: a class with unmanaged methods of the same names.
/// </remarks>
sealed class NativeExports
{
    readonly string library;
    readonly Type standIn;

    /// <summary>Handle of the loaded library, or 0 when the stand-in is used.</summary>
    readonly nint handle;

    /// <summary>Addresses of the functions that were used already, by name.</summary>
    readonly Dictionary<string, nint> addresses = [];

    public NativeExports(string library, Type standIn)
    {
        this.library = library;
        this.standIn = standIn;
        NativeLibrary.TryLoad(library, typeof(NativeExports).Assembly, DllImportSearchPath.AssemblyDirectory, out handle);
    }

    /// <summary>Returns the address of a function by its name.</summary>
    /// <exception cref="EntryPointNotFoundException">The library has no function of this name.</exception>
    public nint this[string entry]
    {
        get
        {
            if (addresses.TryGetValue(entry, out var known)) return known;
            var address = Find(entry);
            addresses[entry] = address;
            return address;
        }
    }

    /// <summary>Looks a function up in the library or, without a library, among the methods of the stand-in.</summary>
    nint Find(string entry)
    {
        var isLibraryLoaded = handle != 0;
        if (isLibraryLoaded)
        {
            if (NativeLibrary.TryGetExport(handle, entry, out var address)) return address;
        }
        else
        {
            var method = standIn.GetMethod(entry, BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic);
            if (method is not null) return method.MethodHandle.GetFunctionPointer();
        }
        throw new EntryPointNotFoundException($"The library '{library}' does not export the function '{entry}'.");
    }
}
