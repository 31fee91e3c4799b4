using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>Copies what native libraries hand over, and gives back the blocks that they leave to the client.</summary>
static unsafe class Utils
{
    /// <summary>The release of the allocator that the libraries use.</summary>
    internal static Action<nint> Free { get; set; } = static pointer => NativeMemory.Free((void*)pointer);

    public static string? PtrToString(nint pointer, bool shouldFree = false)
    {
        var text = Marshal.PtrToStringUTF8(pointer);
        if (pointer != 0 && shouldFree) FreeHGlobalSafely(pointer);
        return text;
    }

    /// <summary>A null pointer reads as the record of zeros.</summary>
    public static T PtrToStructure<T>(nint pointer, bool shouldFree) where T : struct
    {
        if (pointer == 0) return default;
        var record = Marshal.PtrToStructure<T>(pointer);
        if (shouldFree) FreeHGlobalSafely(pointer);
        return record;
    }

    /// <summary>Null, and not an empty array, where there are no records.</summary>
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

    public static void FreeHGlobalSafely(nint pointer)
    {
        try { Free(pointer); }
        catch (Exception exception) { Log.Warning($"FreeHGlobal failed, {exception}"); }
    }

    public static bool IsDelegateValid([NotNullWhen(true)] Delegate? handler) => handler is not null;
}
