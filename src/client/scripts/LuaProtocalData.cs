namespace Trelm.Scripts;

/// <summary>The message that is being passed to the scripts. It is a part of a byte array, which is a string in Lua.</summary>
[Exposed]
public static class LuaProtocalData
{
    /// <summary>The bytes that contain the message. Null except during the call that passes it.</summary>
    public static byte[]? datas;
    public static int offset;
    public static int length;
}
