using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>Copies texts and records from native memory, and frees the memory that libraries leave to the client.</summary>
static unsafe class Utils
{
    /// <summary>
    /// Frees a block of native memory. This function has to match the one with which the libraries allocate their blocks.
    /// </summary>
    internal static Action<nint> Free { get; set; } = static pointer => NativeMemory.Free((void*)pointer);

    /// <summary>Copies a UTF-8 text from native memory. A null pointer returns null.</summary>
    public static string? PtrToString(nint pointer, bool shouldFree = false)
    {
        var text = Marshal.PtrToStringUTF8(pointer);
        if (pointer != 0 && shouldFree) FreeHGlobalSafely(pointer);
        return text;
    }

    /// <summary>Copies a record from native memory. A null pointer returns a record in which all values are zero.</summary>
    public static T PtrToStructure<T>(nint pointer, bool shouldFree) where T : struct
    {
        if (pointer == 0) return default;
        var record = Marshal.PtrToStructure<T>(pointer);
        if (shouldFree) FreeHGlobalSafely(pointer);
        return record;
    }

    /// <summary>Copies an array of records from native memory. Returns null instead of an empty array.</summary>
    public static T[]? PtrToStructureArray<T>(nint pointer, int size, bool shouldFree) where T : struct
    {
        T[]? records = null;
        if (pointer != 0 && size > 0)
        {
            records = new T[size];
            for (var i = 0; i < size; i++) records[i] = Marshal.PtrToStructure<T>(pointer + i * Marshal.SizeOf<T>());
        }
        if (pointer != 0 && shouldFree) FreeHGlobalSafely(pointer);
        return records;
    }

    /// <summary>Frees a block of native memory. An exception is only logged.</summary>
    public static void FreeHGlobalSafely(nint pointer)
    {
        try { Free(pointer); }
        catch (Exception exception) { Log.Warning($"FreeHGlobal failed, {exception}"); }
    }

    public static bool IsDelegateValid([NotNullWhen(true)] Delegate? handler) => handler is not null;
}
