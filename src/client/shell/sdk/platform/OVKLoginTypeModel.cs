using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>The kind of account with which the player has logged in, and how the account was confirmed.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct OVKLoginTypeModel(OVKLoginTypeValue loginTypeValue, OVKAuthTypeValue authTypeValue);
