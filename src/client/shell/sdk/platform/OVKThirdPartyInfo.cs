using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>A friend of the player on another platform.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct OVKThirdPartyInfo
{
    [MarshalAs(UnmanagedType.LPUTF8Str)] public string? openId;
    public OVKGender gender;
    [MarshalAs(UnmanagedType.LPUTF8Str)] public string? name, avatar, email;
}
