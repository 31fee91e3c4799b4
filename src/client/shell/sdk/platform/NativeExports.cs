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
    readonly nint handle;
    readonly Dictionary<string, nint> found = [];

    public NativeExports(string library, Type standIn)
    {
        (this.library, this.standIn) = (library, standIn);
        NativeLibrary.TryLoad(library, typeof(NativeExports).Assembly, DllImportSearchPath.AssemblyDirectory, out handle);
    }

    /// <exception cref="EntryPointNotFoundException">The library has no function of this name.</exception>
    public nint this[string entry] => found.TryGetValue(entry, out var address) ? address : found[entry] = Find(entry);

    nint Find(string entry)
    {
        if (handle != 0)
        {
            if (NativeLibrary.TryGetExport(handle, entry, out var address)) return address;
        }
        else if (standIn.GetMethod(entry, BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic) is { } method) return method.MethodHandle.GetFunctionPointer();
        throw new EntryPointNotFoundException($"The library '{library}' has no entry '{entry}'.");
    }
}
