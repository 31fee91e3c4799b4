using System.IO.Compression;
using Trelm.Net;
using Trelm.Scripts;

namespace Trelm.Tests;

public sealed class MessageTests : ScriptedTest
{
    public MessageTests() => Run("""
        heard = {}
        luaProtocalDataMgr = { HandleMsg = function()
            local text = LuaProtocalData.datas:sub(LuaProtocalData.offset + 1, LuaProtocalData.offset + LuaProtocalData.length)
            heard[#heard + 1] = text
            if text == 'no' then error 'refused' end
        end }
        """);

    static byte[] Deflated(byte[] message)
    {
        using var packed = new MemoryStream();
        using (var deflate = new DeflateStream(packed, CompressionLevel.Optimal)) deflate.Write(message);
        return [1, .. packed.ToArray()];
    }

    [Fact]
    public void Plain_and_deflated_messages_reach_the_scripts_alike()
    {
        var large = new string('x', 5000) + "end";
        foreach (var body in (byte[]?[])[null, [], [0], [0, .. "plain"u8], Deflated([.. "short"u8]), Deflated(System.Text.Encoding.UTF8.GetBytes(large))]) admin.luaMgr.HandleMsg(body);
        Assert.Equal(["plain", "short", large], Run<string[]>("return heard"));
        Assert.Null(LuaProtocalData.datas);
    }

    [Fact]
    public void What_does_not_inflate_is_dropped_and_a_refused_message_leaves_nothing_behind()
    {
        admin.luaMgr.HandleMsg([1, 0xFF, 0xFF, 0xFF, 0xFF]);
        admin.luaMgr.HandleMsg(Deflated(new byte[(64 << 20) + 1]));
        Assert.Empty(Run<string[]>("return heard"));
        Assert.Throws<LuaException>(() => admin.luaMgr.HandleMsg([0, .. "no"u8]));
        Assert.Null(LuaProtocalData.datas);
    }

    [Fact]
    public void A_message_that_the_scripts_fail_on_does_not_hold_up_the_next()
    {
        new MsgDispatcher(new Arrived([0, .. "a"u8], [0, .. "no"u8], [0, .. "b"u8])).process();
        Assert.Equal(["a", "no", "b"], Run<string[]>("return heard"));
    }

    sealed class Arrived(params byte[][] bodies) : IConnection
    {
        readonly Queue<byte[]> left = new(bodies);

        public byte[]? GetLuaMsg() => left.TryDequeue(out var body) ? body : null;
        public void SendMessage(byte[] body) { }
        public void Tick(float dt) { }
        public bool IsConnected() => true;
    }
}
