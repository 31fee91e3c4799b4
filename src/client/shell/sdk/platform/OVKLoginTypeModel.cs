using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>The way in which somebody has logged in.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct OVKLoginTypeModel(OVKLoginTypeValue loginTypeValue, OVKAuthTypeValue authTypeValue);
