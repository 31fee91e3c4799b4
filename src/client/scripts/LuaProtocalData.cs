namespace Trelm.Scripts;

/// <summary>The message that the scripts are being handed: a piece of a byte string.</summary>
[Exposed]
public static class LuaProtocalData
{
    /// <summary>Only set during that call.</summary>
    public static byte[]? datas;
    public static int offset;
    public static int length;
}
