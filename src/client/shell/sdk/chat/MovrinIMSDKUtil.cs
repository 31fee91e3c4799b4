using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>
/// Connects the scripts with the native chat library. Messages from the library wait in a queue, from which the scripts receive one per
/// frame.
/// </summary>
public static unsafe class MovrinIMSDKUtil
{
    /// <summary>
    /// Types of callbacks that contain chat text. The game shows this text with its own labels, which cannot display emoji, so emoji are
    /// replaced.
    /// </summary>
    const uint Message = 1, MessageList = 11;

    /// <summary>Screen orientation for the library: landscape, turned according to the device's sensor.</summary>
    const uint Orientation = 6;

    /// <summary>
    /// Messages from the library that wait for the scripts. Lock this queue to access it, because the library calls from its own threads.
    /// The messages are kept when the game restarts.
    /// </summary>
    static readonly Queue<chatCallBackData> s_ChatCallBack = new();

    static MovrinIMSDKUtil() => App.RunEnded += static () =>
    {
        lock (s_ChatCallBack) s_ChatCallBack.Clear();
    };

    internal static NativeExports Library { get; set; } = new("movrinchat", typeof(MovrinchatStandIn));

    /// <summary>Starts the chat library, and registers the function that receives its messages.</summary>
    public static void InitIMSDKUtil(string? server_env_id, string? language, string? channelid)
    {
        DebugUtil.LogI("movrinchat SetChatCallBack");
        var setCallback = (delegate* unmanaged[Cdecl]<void*, void>)Library["OVCSetCallback"];
        setCallback((delegate* unmanaged[Cdecl]<nint, uint, nint, void>)&ChatCallBack);
        var deviceid = MovrinSDKUtil.GetDeviceId();
        // The library gets no game id, so the log has no value for it.
        DebugUtil.LogI($"InitIMSDKUtil OVCInit  game_id =   server_env_id = {server_env_id}  deviceid = {deviceid}  "
            + $"language = {language}  channelid = {channelid}");
        using var texts = new NativeTexts();
        var init = (delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)Library["OVCInit"];
        init(texts.Copy(server_env_id), texts.Copy(language), texts.Copy(deviceid), texts.Copy(channelid));
    }

    /// <summary>Tells the chat library which player is logged in, and on which game server.</summary>
    /// <param name="session_id">A credential, which must not be logged.</param>
    public static void SetUserInfo(long uid, string? session_id, string? cur_server_id)
    {
        DebugUtil.LogI($"InitIMSDKUtil SetUserInfo  uid = {uid}  cur_server_id = {cur_server_id}");
        using var texts = new NativeTexts();
        var setUserInfo = (delegate* unmanaged[Cdecl]<long, nint, nint, void>)Library["OVCSetUserInfo"];
        setUserInfo(uid, texts.Copy(session_id), texts.Copy(cur_server_id));
    }

    /// <summary>Opens the chat.</summary>
    public static void StartChat(uint type, string? json)
    {
        using var texts = new NativeTexts();
        var startChat = (delegate* unmanaged[Cdecl]<uint, nint, void>)Library["OVCStartMovrinChatUI"];
        startChat(type, texts.Copy(json));
    }

    public static void CloseChat() => Call("OVCCloseMovrinChatUI");
    public static void ShareMsg(string? json) => Call("OVCExecuteShareMessage", json);
    public static void SetImViewVersion(string? version) => Call("OVCSetIMViewVersion", version);

    /// <summary>Passes an action, such as sending a message, to the chat library.</summary>
    /// <param name="type">Number of the action. The library defines these numbers.</param>
    /// <param name="json">The content of the action, for example the message.</param>
    /// <param name="extData">Further data for the action, or an empty text.</param>
    /// <param name="len">Length of the JSON text in bytes.</param>
    public static void ExecuteAction(int type, string? json, string? extData, int len)
    {
        using var texts = new NativeTexts();
        var executeAction = (delegate* unmanaged[Cdecl]<int, nint, nint, int, void>)Library["OVCExecuteAction"];
        executeAction(type, texts.Copy(json), texts.Copy(extData), len);
    }

    /// <summary>Requests a page of earlier messages. The library returns it through <see cref="ChatCallBack"/>.</summary>
    public static void GetChatMessageList(
        long callbackId, long targetId, int chatType, long startIndex, int pageSize, int ownerType, int contentType)
    {
        var getMessages = (delegate* unmanaged[Cdecl]<long, long, int, long, int, int, int, void>)Library["OVCGetChatMessageList"];
        getMessages(callbackId, targetId, chatType, startIndex, pageSize, ownerType, contentType);
    }

    /// <summary>Prepares the chat library, before it is started.</summary>
    public static void PreInit()
    {
        DebugUtil.LogI("InitIMSDKUtil before PreInit");
        // The first argument is the screen object (activity) of a phone. A desktop has none.
        var preInit = (delegate* unmanaged[Cdecl]<nint, uint, void>)Library["OVCPreInit"];
        preInit(0, Orientation);
    }

    public static void SetOVCSetLanguage(string? locale)
    {
        DebugUtil.LogI("InitIMSDKUtil SetLanguage");
        Call("OVCSetLanguage", locale);
    }

    public static void Resume() => Call("OVCResume");
    public static void Stop() => Call("OVCStop");

    /// <summary>
    /// Passes the oldest waiting message to the scripts. Only one is passed per frame, so that many at once cause no delay.
    /// </summary>
    public static void PassNextMessageToScripts()
    {
        chatCallBackData next;
        lock (s_ChatCallBack)
            if (!s_ChatCallBack.TryDequeue(out next)) return;
        var json = next.json;
        // The game shows chat text with its own labels, which cannot display emoji, so replace them.
        var isChatText = next.type is Message or MessageList;
        if (isChatText && json is not null)
            json = LuaAssistantCommonUtil.IMEmojiReplaceStr(Emoji.Unescape(json), DataCacheUtil.GetEmojiReplaceStr());
        LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncChatCallBack, next.type, json);
    }

    /// <summary>Calls a function of the chat library.</summary>
    static void Call(string functionName) => ((delegate* unmanaged[Cdecl]<void>)Library[functionName])();

    /// <summary>Calls a function of the chat library with one text.</summary>
    static void Call(string functionName, string? text)
    {
        using var texts = new NativeTexts();
        var function = (delegate* unmanaged[Cdecl]<nint, void>)Library[functionName];
        function(texts.Copy(text));
    }

    /// <summary>Called by the library on any thread. Logs only the length of the text, because chat messages are private.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void ChatCallBack(nint context, uint type, nint json)
    {
        var text = Utils.PtrToString(json);
        DebugUtil.LogI($"MovrinIMSDKUtil Chat CallBack type = {type}   length = {text?.Length ?? 0}");
        lock (s_ChatCallBack) s_ChatCallBack.Enqueue(new(type, text));
    }
}
