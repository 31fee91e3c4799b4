using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Trelm.Battle;
using Trelm.Shell;

namespace Trelm.Tests;

public sealed unsafe class MovrinIMSDKUtilTests : ScriptedTest
{
    static delegate* unmanaged[Cdecl]<nint, uint, nint, void> tell;
    static (long User, string? Session, string? Server) user;
    static long[] page = [];
    static readonly List<string?> asked = [];

    readonly NativeExports real = MovrinIMSDKUtil.Library;
    readonly List<string> log = [];

    public MovrinIMSDKUtilTests()
    {
        MovrinIMSDKUtil.Library = new("none", typeof(Library));
        // what others left waiting
        for (var i = 0; i < 100; i++) MovrinIMSDKUtil.PassNextMessageToScripts();
        Run("heard = {} luaEntityAdminInst = { MovrinSDKUtil = { ChatCallBack = function(kind, json) heard[#heard + 1] = kind .. json end } }");
    }

    protected override void OnLogged(string text, string trace, LogKind kind) => log.Add(text);

    public override void Dispose()
    {
        MovrinIMSDKUtil.Library = real;
        base.Dispose();
    }

    [Fact]
    public void What_the_library_tells_reaches_the_scripts_in_order_once_a_frame()
    {
        DataCacheUtil.SetEmojiReplaceStr("*");
        LuaAssistantMovrinSDKUtil.InitIMSDK("test", "ENG", "");
        var thread = new Thread(() =>
        {
            using var texts = new NativeTexts();
            foreach (var kind in (uint[])[1, 2, 11]) tell(0, kind, texts.Copy(kind == 11 ? @"hi \u00e9\ud83d\udc4d\uD83C\uDFFD \\ud83d \u0022" : "hi 👍🏽"));
        });
        thread.Start();
        thread.Join();
        MainThread.Drain();
        for (var i = 1; i <= 4; i++)
        {
            MovrinIMSDKUtil.PassNextMessageToScripts();
            Assert.Equal(Math.Min(i, 3), Run<int>("return #heard"));
        }
        Assert.Equal(["1hi *", "2hi 👍🏽", @"11hi é* \\ud83d \u0022"], Run<string[]>("return heard"));
        Assert.DoesNotContain(log, text => text.Contains("hi "));
    }

    [Fact]
    public void A_script_that_fails_at_a_message_does_not_hold_up_the_next()
    {
        Run("luaEntityAdminInst.MovrinSDKUtil.ChatCallBack = function(kind) heard[#heard + 1] = kind error 'wanted' end");
        LuaAssistantMovrinSDKUtil.InitIMSDK("test", "ENG", "");
        tell(0, 3, 0);
        tell(0, 4, 0);
        for (var i = 0; i < 2; i++) Assert.Throws<LuaException>(MovrinIMSDKUtil.PassNextMessageToScripts);
        MovrinIMSDKUtil.PassNextMessageToScripts();
        Assert.Equal([3, 4], Run<int[]>("return heard"));
    }

    [Fact]
    public void Each_wish_of_the_scripts_reaches_the_library()
    {
        asked.Clear();
        Run("local chat = LuaAssistantMovrinSDKUtil chat.InitIMSDK('test', 'ENG', 'shop') chat.StartChat(2, 'to') chat.ShareMsg('news') chat.CloseChat()");
        Assert.Equal(["test", "ENG", "shop", "open 2", "to", "news", "close"], asked);
    }

    [Fact]
    public void Numbers_keep_their_width_and_the_session_stays_out_of_the_log()
    {
        Run("LuaAssistantMovrinSDKUtil.SetUserInfo(5000000000, 'secret', '7') LuaAssistantMovrinSDKUtil.GetChatMessageList(1, 2, 3, -1, 5, 6, 7)");
        Assert.Equal((5_000_000_000, "secret", "7"), user);
        Assert.Equal([1, 2, 3, -1, 5, 6, 7], page);
        Assert.DoesNotContain(log, text => text.Contains("secret"));
    }

    static class Library
    {
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVCSetCallback(nint callback) => tell = (delegate* unmanaged[Cdecl]<nint, uint, nint, void>)callback;

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVCInit(nint environment, nint locale, nint device, nint channel) =>
            asked.AddRange(Marshal.PtrToStringUTF8(environment), Marshal.PtrToStringUTF8(locale), Marshal.PtrToStringUTF8(channel));

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVCStartMovrinChatUI(uint type, nint json) => asked.AddRange($"open {type}", Marshal.PtrToStringUTF8(json));

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVCExecuteShareMessage(nint json) => asked.Add(Marshal.PtrToStringUTF8(json));
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVCCloseMovrinChatUI() => asked.Add("close");

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVCSetUserInfo(long uid, nint session, nint server) => user = (uid, Marshal.PtrToStringUTF8(session), Marshal.PtrToStringUTF8(server));

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVCGetChatMessageList(long callbackId, long target, int chatType, long start, int pageSize, int ownerType, int contentType) =>
            page = [callbackId, target, chatType, start, pageSize, ownerType, contentType];
    }
}
