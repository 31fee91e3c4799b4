using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Shell;

/// <summary>
/// Replaces the native chat library, with the same exported functions. All players share one chat room on the content server. The stand-in
/// has no screens, so it asks the scripts to show theirs. Like the real library, it reports new messages on its own threads.
/// </summary>
static unsafe class MovrinchatStandIn
{
    /// <summary>Types of the callbacks that the scripts receive.</summary>
    const uint Message = 1, MessageList = 11, Open = 20, Close = 21;

    /// <summary>The only action that the stand-in supports: sending a message.</summary>
    const int Say = 1;

    /// <summary>The client's function that receives messages.</summary>
    static delegate* unmanaged[Cdecl]<nint, uint, nint, void> clientCallback;

    /// <summary>Cancels the running request for new messages.</summary>
    static CancellationTokenSource? listening;

    /// <summary>Id of the player, who is the sender of all messages from this client.</summary>
    static long user;

    static MovrinchatStandIn() => App.RunEnded += static () => listening?.Cancel();

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCPreInit(nint activity, uint orientation) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCInit(nint environment, nint locale, nint device, nint channel) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCSetLanguage(nint locale) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCSetIMViewVersion(nint version) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCResume() => Listen();

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCStop() => listening?.Cancel();

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCSetCallback(nint callback) => clientCallback = (delegate* unmanaged[Cdecl]<nint, uint, nint, void>)callback;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCSetUserInfo(long uid, nint session, nint server)
    {
        user = uid;
        Listen();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCStartMovrinChatUI(uint type, nint json) => CallClient(Open, Marshal.PtrToStringUTF8(json));

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCCloseMovrinChatUI() => CallClient(Close, null);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCExecuteShareMessage(nint json) => Post(Marshal.PtrToStringUTF8(json));

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCExecuteAction(int type, nint json, nint extData, int length)
    {
        if (type == Say) Post(Marshal.PtrToStringUTF8(json));
    }

    /// <summary>Requests a page of earlier messages from the chat room, and passes it to the client's callback when it arrives.</summary>
    /// <param name="start">Number of the first message on the page, or a negative number for the latest page.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OVCGetChatMessageList(
        long callbackId, long target, int chatType, long start, int pageSize, int ownerType, int contentType) =>
        Task.Run(() => ChatRoomStandIn.Request($"list?start={start}&count={pageSize}")).ContinueWith(static response =>
        {
            // Ignore a response that is not a JSON list, such as the login page of a public network.
            if (response.Result is ['[', ..] and var list) CallClient(MessageList, list);
        }, TaskScheduler.Default);

    /// <summary>Sends a message of the player to the chat room, on a background thread.</summary>
    static void Post(string? message)
    {
        var speaker = user;
        if (message is not null) Task.Run(() => ChatRoomStandIn.Say(speaker, message));
    }

    /// <summary>Starts to receive the messages of the chat room. An earlier request is cancelled, so that none arrives twice.</summary>
    static void Listen()
    {
        listening?.Cancel();
        listening = new();
        var stop = listening.Token;
        Task.Run(() => ChatRoomStandIn.Listen(static message => CallClient(Message, message), stop));
    }

    /// <summary>Passes a message to the client's callback, if one is registered.</summary>
    static void CallClient(uint type, string? json)
    {
        using var texts = new NativeTexts();
        if (clientCallback != null) clientCallback(0, type, texts.Copy(json));
    }
}
