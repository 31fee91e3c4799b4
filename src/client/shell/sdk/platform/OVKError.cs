using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>How a request to the platform went, as its library lays it out.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly struct OVKError(byte success, OVKErrorCode code, string? msg)
{
    /// <summary>1 is a success, anything else a failure.</summary>
    public readonly byte success = success;
    public readonly OVKErrorCode code = code;
    [MarshalAs(UnmanagedType.LPUTF8Str)] public readonly string? msg = msg;

    public bool IsSuccess => success == 1;
}
