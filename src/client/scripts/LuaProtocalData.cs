namespace Trelm.Scripts;

/// <summary>
/// The message that is being passed to the scripts. It is a part of the byte array <see cref="datas"/>, which Lua receives as a string.
/// </summary>
[Exposed]
public static class LuaProtocalData
{
    /// <summary>The bytes that contain the message. Null except during the call that passes it.</summary>
    public static byte[]? datas;

    /// <summary>Index of the first byte of the message.</summary>
    public static int offset;

    /// <summary>Number of bytes of the message.</summary>
    public static int length;
}
