using Trelm.Foundation;

namespace Trelm.Scripts;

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
        if (body[0] == 0) (LuaProtocalData.datas, LuaProtocalData.offset, LuaProtocalData.length) = (body, 1, length);
        else
        {
            byte[]? inflated = null;
            var count = MiscUtil.Decompress(body, 1, length, Math.Min(length * 4, MaxInflatedLength), ref inflated, hasHeader: false, MaxInflatedLength);
            if (inflated is null)
            {
                DebugUtil.LogE($"A message of {body.Length} bytes from the server does not inflate, or to more than {MaxInflatedLength}, and is dropped.");
                return;
            }
            (LuaProtocalData.datas, LuaProtocalData.offset, LuaProtocalData.length) = (inflated, 0, count);
        }
        try { LuaFunctionCallUtil.Call(LuaFuncHandleMsg); }
        finally { LuaProtocalData.datas = null; }
    }
}
