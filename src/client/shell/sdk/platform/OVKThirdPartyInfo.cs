using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>A friend of the player in another service.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct OVKThirdPartyInfo
{
    [MarshalAs(UnmanagedType.LPUTF8Str)] public string? openId;
    public OVKGender gender;
    [MarshalAs(UnmanagedType.LPUTF8Str)] public string? name, avatar, email;
}
