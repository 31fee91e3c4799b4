using Trelm.Foundation;

namespace Trelm.Scripts;

/// <summary>This part of the class passes the messages of the game server to the scripts.</summary>
public sealed partial class LuaMgr
{
    /// <summary>
    /// Greatest size of a message after decompression, in bytes. Larger ones cannot come from the game's server, so they are dropped.
    /// </summary>
    const int MaxInflatedLength = 64 << 20;

    /// <summary>Passes a received message to the scripts. The first byte tells whether the rest is compressed.</summary>
    public void HandleMsg(byte[]? body)
    {
        if (body is null || body.Length < 2) return;
        var length = body.Length - 1;
        var isCompressed = body[0] != 0;
        if (isCompressed)
        {
            byte[]? inflated = null;
            // Start with a buffer of four times the compressed size. It grows when the message is longer.
            var expectedLength = Math.Min(length * 4, MaxInflatedLength);
            var inflatedLength = MiscUtil.Decompress(
                body, inOffset: 1, length, expectedLength, ref inflated, hasHeader: false, MaxInflatedLength);
            if (inflated is null)
            {
                DebugUtil.LogE($"A message of {body.Length} bytes from the server was dropped, because it cannot be decompressed "
                    + $"or would have more than {MaxInflatedLength} bytes.");
                return;
            }
            LuaProtocalData.datas = inflated;
            LuaProtocalData.offset = 0;
            LuaProtocalData.length = inflatedLength;
        }
        else
        {
            LuaProtocalData.datas = body;
            LuaProtocalData.offset = 1;
            LuaProtocalData.length = length;
        }
        // The script function has no parameters. It reads the message from LuaProtocalData.
        try { LuaFunctionCallUtil.Call(LuaFuncHandleMsg); }
        finally { LuaProtocalData.datas = null; }
    }
}
