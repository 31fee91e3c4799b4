using System.IO.Compression;
using Trelm.Net;
using Trelm.Scripts;

namespace Trelm.Tests;

/// <summary>
/// Tests how received messages reach the scripts. The first byte of a message says whether the rest is compressed. The scripts of these
/// tests store all messages that they receive, and fail on the message "no".
/// </summary>
public sealed class MessageTests : ScriptedTest
{
    /// <summary>Values of the first byte of a message.</summary>
    const byte Plain = 0, Compressed = 1;

    public MessageTests() => Run("""
        received = {}
        luaProtocalDataMgr = { HandleMsg = function()
            local first = LuaProtocalData.offset + 1
            local text = LuaProtocalData.datas:sub(first, LuaProtocalData.offset + LuaProtocalData.length)
            received[#received + 1] = text
            if text == 'no' then error 'refused' end
        end }
        """);

    static byte[] Compress(byte[] message)
    {
        using var compressed = new MemoryStream();
        using (var deflate = new DeflateStream(compressed, CompressionLevel.Optimal)) deflate.Write(message);
        return [Compressed, .. compressed.ToArray()];
    }

    string[] ReceivedTexts() => Run<string[]>("return received");

    [Fact]
    public void Scripts_receive_plain_and_compressed_messages_but_no_empty_ones()
    {
        // The first three messages have no content.
        var longText = new string('x', 5000) + "end";
        admin.luaMgr.HandleMsg(null);
        admin.luaMgr.HandleMsg([]);
        admin.luaMgr.HandleMsg([Plain]);
        admin.luaMgr.HandleMsg([Plain, .. "plain"u8]);
        admin.luaMgr.HandleMsg(Compress([.. "short"u8]));
        admin.luaMgr.HandleMsg(Compress(System.Text.Encoding.UTF8.GetBytes(longText)));
        Assert.Equal(["plain", "short", longText], ReceivedTexts());

        // The data of a message is released after the scripts have read it.
        Assert.Null(LuaProtocalData.datas);
    }

    [Fact]
    public void Damaged_and_huge_messages_are_ignored_and_a_script_error_leaves_no_data_behind()
    {
        // These bytes cannot be decompressed. The second message is longer than allowed, but only after decompression.
        const int MaxLength = 64 << 20;     // 64 MB.
        admin.luaMgr.HandleMsg([Compressed, 0xFF, 0xFF, 0xFF, 0xFF]);
        admin.luaMgr.HandleMsg(Compress(new byte[MaxLength + 1]));
        Assert.Empty(ReceivedTexts());

        // The scripts of these tests raise an error when they receive the text "no".
        Assert.Throws<LuaException>(() => admin.luaMgr.HandleMsg([Plain, .. "no"u8]));
        Assert.Null(LuaProtocalData.datas);
    }

    [Fact]
    public void Script_error_in_one_message_does_not_block_the_next_one()
    {
        var connection = new ConnectionWithMessages([Plain, .. "a"u8], [Plain, .. "no"u8], [Plain, .. "b"u8]);
        new MsgDispatcher(connection).process();
        Assert.Equal(["a", "no", "b"], ReceivedTexts());
    }

    /// <summary>A connection that has already received the given messages.</summary>
    sealed class ConnectionWithMessages(params byte[][] bodies) : IConnection
    {
        readonly Queue<byte[]> messages = new(bodies);

        public byte[]? GetLuaMsg() => messages.TryDequeue(out var body) ? body : null;
        public void SendMessage(byte[] body) { }
        public void Tick(float dt) { }
        public bool IsConnected() => true;
    }
}
