using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>The native chat library: passes on what the scripts ask of it, and keeps what it tells until the scripts can take it.</summary>
public static unsafe class MovrinIMSDKUtil
{
    /// <summary>Kinds whose text is shown by the game's own labels, which have no emoji.</summary>
    const uint Message = 1, MessageList = 11;

    /// <summary>A landscape screen that follows the sensor.</summary>
    const uint Orientation = 6;

    /// <summary>Also the lock that guards it. A restart of the game does not clear it.</summary>
    static readonly Queue<chatCallBackData> s_ChatCallBack = new();

    static MovrinIMSDKUtil() => App.RunEnded += static () =>
    {
        lock (s_ChatCallBack) s_ChatCallBack.Clear();
    };

    internal static NativeExports Library { get; set; } = new("movrinchat", typeof(MovrinchatStandIn));

    public static void InitIMSDKUtil(string? server_env_id, string? language, string? channelid)
    {
        DebugUtil.LogI("movrinchat SetChatCallBack");
        ((delegate* unmanaged[Cdecl]<void*, void>)Library["OVCSetCallback"])((delegate* unmanaged[Cdecl]<nint, uint, nint, void>)&ChatCallBack);
        var deviceid = MovrinSDKUtil.GetDeviceId();
        DebugUtil.LogI($"InitIMSDKUtil OVCInit  game_id =   server_env_id = {server_env_id}  deviceid = {deviceid}  language = {language}  channelid = {channelid}");
        using var texts = new NativeTexts();
        ((delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)Library["OVCInit"])(texts.Copy(server_env_id), texts.Copy(language), texts.Copy(deviceid), texts.Copy(channelid));
    }

    /// <param name="session_id">A credential: it goes to no log.</param>
    public static void SetUserInfo(long uid, string? session_id, string? cur_server_id)
    {
        DebugUtil.LogI($"InitIMSDKUtil SetUserInfo  uid = {uid}  cur_server_id = {cur_server_id}");
        using var texts = new NativeTexts();
        ((delegate* unmanaged[Cdecl]<long, nint, nint, void>)Library["OVCSetUserInfo"])(uid, texts.Copy(session_id), texts.Copy(cur_server_id));
    }

    public static void StartChat(uint type, string? json)
    {
        using var texts = new NativeTexts();
        ((delegate* unmanaged[Cdecl]<uint, nint, void>)Library["OVCStartMovrinChatUI"])(type, texts.Copy(json));
    }

    public static void CloseChat() => Call("OVCCloseMovrinChatUI");
    public static void ShareMsg(string? json) => Call("OVCExecuteShareMessage", json);
    public static void SetImViewVersion(string? version) => Call("OVCSetIMViewVersion", version);

    public static void ExecuteAction(int type, string? json, string? extData, int len)
    {
        using var texts = new NativeTexts();
        ((delegate* unmanaged[Cdecl]<int, nint, nint, int, void>)Library["OVCExecuteAction"])(type, texts.Copy(json), texts.Copy(extData), len);
    }

    /// <summary>The answer comes as a callback.</summary>
    public static void GetChatMessageList(long callbackId, long targetId, int chatType, long startIndex, int pageSize, int ownerType, int contentType) =>
        ((delegate* unmanaged[Cdecl]<long, long, int, long, int, int, int, void>)Library["OVCGetChatMessageList"])(callbackId, targetId, chatType, startIndex, pageSize, ownerType, contentType);

    public static void PreInit()
    {
        DebugUtil.LogI("InitIMSDKUtil before PreInit");
        // only a phone's screens have an object that the library needs
        ((delegate* unmanaged[Cdecl]<nint, uint, void>)Library["OVCPreInit"])(0, Orientation);
    }

    public static void SetOVCSetLanguage(string? locale)
    {
        DebugUtil.LogI("InitIMSDKUtil SetLanguage");
        Call("OVCSetLanguage", locale);
    }

    public static void Resume() => Call("OVCResume");
    public static void Stop() => Call("OVCStop");

    /// <summary>Hands the oldest waiting entry to the scripts: one a frame, so that a burst holds nothing up.</summary>
    public static void HandOverOne()
    {
        chatCallBackData next;
        lock (s_ChatCallBack)
            if (!s_ChatCallBack.TryDequeue(out next)) return;
        if (next is { type: Message or MessageList, json: { } json })
            next = next with { json = LuaAssistantCommonUtil.IMEmojiReplaceStr(Emoji.Unescape(json), DataCacheUtil.GetEmojiReplaceStr()) };
        LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncChatCallBack, next.type, next.json);
    }

    static void Call(string entry) => ((delegate* unmanaged[Cdecl]<void>)Library[entry])();

    static void Call(string entry, string? text)
    {
        using var texts = new NativeTexts();
        ((delegate* unmanaged[Cdecl]<nint, void>)Library[entry])(texts.Copy(text));
    }

    /// <summary>On any thread. What people write to each other is nothing for the log.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void ChatCallBack(nint context, uint type, nint json)
    {
        var text = Utils.PtrToString(json);
        DebugUtil.LogI($"MovrinIMSDKUtil Chat CallBack type = {type}   length = {text?.Length ?? 0}");
        lock (s_ChatCallBack) s_ChatCallBack.Enqueue(new(type, text));
    }
}
