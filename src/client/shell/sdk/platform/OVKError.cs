using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>The result of a request to the platform's library, in the library's memory layout.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly struct OVKError(byte success, OVKErrorCode code, string? msg)
{
    /// <summary>1 for success, any other value for a failure.</summary>
    public readonly byte success = success;
    public readonly OVKErrorCode code = code;
    [MarshalAs(UnmanagedType.LPUTF8Str)] public readonly string? msg = msg;

    public bool IsSuccess => success == 1;
}
