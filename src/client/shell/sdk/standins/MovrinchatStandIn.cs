using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>
/// Stands in for the native chat library, with the same exports: one room for all, on the content server. It has no screens of its own but
/// asks the scripts for theirs, and like the real one it tells what is said from threads of its own.
/// </summary>
static unsafe class MovrinchatStandIn
{
    /// <summary>What it tells the scripts.</summary>
    const uint Message = 1, MessageList = 11, Open = 20, Close = 21;

    /// <summary>The one action that it knows.</summary>
    const int Say = 1;

    static delegate* unmanaged[Cdecl]<nint, uint, nint, void> tell;
    static CancellationTokenSource? listening;
    static long user;

    static MovrinchatStandIn() => App.RunEnded += static () => listening?.Cancel();

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVCPreInit(nint activity, uint orientation) { }
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVCInit(nint environment, nint locale, nint device, nint channel) { }
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVCSetLanguage(nint locale) { }
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVCSetIMViewVersion(nint version) { }
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVCResume() => Listen();
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVCStop() => listening?.Cancel();

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCSetCallback(nint callback) => tell = (delegate* unmanaged[Cdecl]<nint, uint, nint, void>)callback;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCSetUserInfo(long uid, nint session, nint server)
    {
        user = uid;
        Listen();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCStartMovrinChatUI(uint type, nint json) => Tell(Open, Marshal.PtrToStringUTF8(json));

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCCloseMovrinChatUI() => Tell(Close, null);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCExecuteShareMessage(nint json) => Post(Marshal.PtrToStringUTF8(json));

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCExecuteAction(int type, nint json, nint extData, int length)
    {
        if (type == Say) Post(Marshal.PtrToStringUTF8(json));
    }

    /// <param name="start">The first message of the page; below 0 it is the latest page.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCGetChatMessageList(long callbackId, long target, int chatType, long start, int pageSize, int ownerType, int contentType) =>
        Task.Run(() => ChatRoomStandIn.Ask($"list?start={start}&count={pageSize}")).ContinueWith(static answer =>
        {
            // a page of somebody else is no list
            if (answer.Result is ['[', ..] and var list) Tell(MessageList, list);
        }, TaskScheduler.Default);

    static void Post(string? message)
    {
        var speaker = user;
        if (message is not null) Task.Run(() => ChatRoomStandIn.Say(speaker, message));
    }

    static void Listen()
    {
        listening?.Cancel();
        var stop = (listening = new()).Token;
        Task.Run(() => ChatRoomStandIn.Listen(static message => Tell(Message, message), stop));
    }

    static void Tell(uint type, string? json)
    {
        using var texts = new NativeTexts();
        if (tell != null) tell(0, type, texts.Copy(json));
    }
}
