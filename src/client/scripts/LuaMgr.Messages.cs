using Trelm.Foundation;

namespace Trelm.Scripts;

public sealed partial class LuaMgr
{
    /// <summary>A message that unpacks to more is no message but a stranger's joke.</summary>
    const int MaxInflatedLength = 64 << 20;

    /// <summary>Hands a received body to the scripts. Its first byte says whether the rest is deflated.</summary>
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
