using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Trelm.Battle;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Tests the connection between the scripts and the native chat library.</summary>
public sealed unsafe class MovrinIMSDKUtilTests : ScriptedTest
{
    /// <summary>The function of the client that receives messages from the library.</summary>
    static delegate* unmanaged[Cdecl]<nint, uint, nint, void> clientCallback;

    // Arguments with which the client has called the library.

    static (long User, string? Session, string? Server) user;
    static long[] page = [];
    static readonly List<string?> arguments = [];

    readonly NativeExports real = MovrinIMSDKUtil.Library;
    readonly List<string> log = [];

    /// <summary>Replaces the chat library by the one below, and lets the scripts store each message in the list "heard".</summary>
    public MovrinIMSDKUtilTests()
    {
        MovrinIMSDKUtil.Library = new("none", typeof(Library));
        // Remove the messages that other tests have left in the queue.
        for (var i = 0; i < 100; i++) MovrinIMSDKUtil.PassNextMessageToScripts();
        Run("""
            heard = {}
            luaEntityAdminInst = { MovrinSDKUtil = { ChatCallBack = function(kind, json) heard[#heard + 1] = kind .. json end } }
            """);
    }

    protected override void OnLogged(string text, string trace, LogKind kind) => log.Add(text);

    public override void Dispose()
    {
        MovrinIMSDKUtil.Library = real;
        base.Dispose();
    }

    [Fact]
    public void Scripts_receive_one_chat_message_per_frame_in_order()
    {
        DataCacheUtil.SetEmojiReplaceStr("*");
        LuaAssistantMovrinSDKUtil.InitIMSDK("test", "ENG", "");
        // The library reports three messages on its own thread. Only the types 1 and 11 contain chat text, in which each emoji is replaced
        // by "*".
        var thread = new Thread(() =>
        {
            using var texts = new NativeTexts();
            Report(type: 1, texts.Copy("hi 👍🏽"));
            Report(type: 2, texts.Copy("hi 👍🏽"));
            Report(type: 11, texts.Copy(@"hi \u00e9\ud83d\udc4d\uD83C\uDFFD \\ud83d \u0022"));
        });
        thread.Start();
        thread.Join();
        MainThread.Drain();
        // Each call passes one message. The fourth call finds no more messages.
        for (var i = 1; i <= 4; i++)
        {
            MovrinIMSDKUtil.PassNextMessageToScripts();
            Assert.Equal(Math.Min(i, 3), Run<int>("return #heard"));
        }
        // The third message contains JSON escapes. They are decoded, except for two: the escaped backslash (\\), after which "ud83d" is
        // plain text, and the quotation mark (\u0022), which would end the JSON text.
        Assert.Equal(["1hi *", "2hi 👍🏽", @"11hi é* \\ud83d \u0022"], Run<string[]>("return heard"));
        // Chat messages are private, so the log does not contain them.
        Assert.DoesNotContain(log, text => text.Contains("hi "));
    }

    [Fact]
    public void Script_error_does_not_block_the_next_message()
    {
        Run("luaEntityAdminInst.MovrinSDKUtil.ChatCallBack = function(kind) heard[#heard + 1] = kind error 'wanted' end");
        LuaAssistantMovrinSDKUtil.InitIMSDK("test", "ENG", "");
        // The library reports two messages without text, of the types 3 and 4. The scripts fail with both.
        Report(type: 3, json: 0);
        Report(type: 4, json: 0);
        for (var i = 0; i < 2; i++) Assert.Throws<LuaException>(MovrinIMSDKUtil.PassNextMessageToScripts);
        // Neither message is passed a second time.
        MovrinIMSDKUtil.PassNextMessageToScripts();
        Assert.Equal([3, 4], Run<int[]>("return heard"));
    }

    [Fact]
    public void Calls_of_scripts_reach_the_chat_library()
    {
        arguments.Clear();
        Run("""
            local chat = LuaAssistantMovrinSDKUtil
            chat.InitIMSDK('test', 'ENG', 'shop')
            chat.StartChat(2, 'to')
            chat.ShareMsg('news')
            chat.CloseChat()
            """);
        // The library notes the texts of each call. It also notes "open" with the type of the chat, and "close".
        Assert.Equal(["test", "ENG", "shop", "open 2", "to", "news", "close"], arguments);
    }

    [Fact]
    public void Large_ids_reach_the_library_and_the_session_is_not_logged()
    {
        // This player's id has more than 32 bits. The session, "secret", is a credential. The second call only has to pass on its numbers.
        Run("""
            LuaAssistantMovrinSDKUtil.SetUserInfo(5000000000, 'secret', '7')
            LuaAssistantMovrinSDKUtil.GetChatMessageList(1, 2, 3, -1, 5, 6, 7)
            """);
        Assert.Equal((5_000_000_000, "secret", "7"), user);
        Assert.Equal([1, 2, 3, -1, 5, 6, 7], page);
        Assert.DoesNotContain(log, text => text.Contains("secret"));
    }

    /// <summary>Passes a message to the client, as the library does.</summary>
    /// <param name="json">Address of the text, or 0 without a text.</param>
    static void Report(uint type, nint json) => clientCallback(0, type, json);

    /// <summary>Replaces the native chat library. Stores the arguments of each call.</summary>
    static class Library
    {
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVCSetCallback(nint callback) => clientCallback = (delegate* unmanaged[Cdecl]<nint, uint, nint, void>)callback;

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVCInit(nint environment, nint locale, nint device, nint channel) =>
            arguments.AddRange(Marshal.PtrToStringUTF8(environment), Marshal.PtrToStringUTF8(locale), Marshal.PtrToStringUTF8(channel));

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVCStartMovrinChatUI(uint type, nint json) => arguments.AddRange($"open {type}", Marshal.PtrToStringUTF8(json));

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVCExecuteShareMessage(nint json) => arguments.Add(Marshal.PtrToStringUTF8(json));

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVCCloseMovrinChatUI() => arguments.Add("close");

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVCSetUserInfo(long uid, nint session, nint server) =>
            user = (uid, Marshal.PtrToStringUTF8(session), Marshal.PtrToStringUTF8(server));

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVCGetChatMessageList(
            long callbackId, long target, int chatType, long start, int pageSize, int ownerType, int contentType) =>
            page = [callbackId, target, chatType, start, pageSize, ownerType, contentType];
    }
}
