namespace Trelm.Shell;

/// <summary>Gives scripts access to accounts, services and chat. Scripts pass a list as one text with separators.</summary>
[Exposed]
public static class LuaAssistantMovrinSDKUtil
{
    public static void InitSDK() => MovrinSDKUtil.InitMovrinSDK();
    public static string GetGameId() => MovrinSDKUtil.GetGameId();
    public static string GetPackName() => MovrinSDKUtil.GetPackName();
    public static string GetChannelId() => MovrinSDKUtil.GetChannelId();
    public static string GetIDFA() => MovrinSDKUtil.GetIDFA();
    public static string GetAndroidId() => MovrinSDKUtil.GetAndroidId();
    public static string GetOsType() => MovrinSDKUtil.GetOsType();
    public static string GetOsVersion() => MovrinSDKUtil.GetOsVersion();
    public static string GetAppVersion() => MovrinSDKUtil.GetAppVersion();
    public static string GetDeviceModel() => MovrinSDKUtil.GetDeviceModel();
    public static string? GetAppId() => MovrinSDKUtil.GetAppId();

    public static void StartVisitWeb(string? url) => MovrinSDKUtil.StartVisitWeb(url);
    public static void StartGetGoogleAid() => MovrinSDKUtil.StartGetGoogleAid();
    public static void StartLogin() => MovrinSDKUtil.StartLogin();
    public static void SwitchOrBindAccount() => MovrinSDKUtil.SwitchOrBindAccount();
    public static void StartTermsV2ViewOk() => MovrinSDKUtil.OvkStartTermsV2ViewOk();
    public static void StartTermsV2ViewConfirm() => MovrinSDKUtil.OvkStartTermsV2ViewConfirm();

    /// <summary>Shows the frequently asked questions of the customer service.</summary>
    /// <param name="inAttrs">Not used.</param>
    /// <param name="inTags">A list separated by "-".</param>
    public static void ShowCustomerServiceFAQ(string? inAttrs, string? inTags) =>
        MovrinSDKUtil.ShowCustomerServiceFAQ(null, Split(inTags, '-'));

    /// <summary>Shows the player's conversation with the customer service.</summary>
    /// <inheritdoc cref="ShowCustomerServiceFAQ"/>
    public static void ShowCustomerServiceConversation(string? inAttrs, string? inTags) =>
        MovrinSDKUtil.ShowCustomerServiceConversation(null, Split(inTags, '-'));

    /// <summary>Reports an event to the attribution service.</summary>
    /// <param name="argsInfo">A list separated by ".".</param>
    public static void ReportUA(string name, string? token, string? argsInfo) => MovrinSDKUtil.ReportUA(name, token, Split(argsInfo, '.'));

    /// <summary>Reports an event to the publisher's own log.</summary>
    /// <param name="argsInfo">A list separated by "-".</param>
    public static void LogReport(string name, string? argsInfo) => MovrinSDKUtil.LogReport(name, Split(argsInfo, '-'));

    public static void ReportUAFinishBackdoor() => Report("backdoor_complete", "FinishBackdoor");
    public static void ReportUAStartDownloadPatch() => Report("pack_request", "StartDownloadPatch");
    public static void ReportUAFinishApplyPatch() => Report("pack_install_complete", "ReportUAFinishApplyPatch");

    /// <summary>Reports a successful login to the attribution service.</summary>
    /// <param name="appToken">Not reported: the login token is a credential, which the attribution service must not receive.</param>
    public static void ReportUAOVKSDKLoginSuc(string appUid, string appToken) => Report("openid_login", appUid);

    public static void InitIMSDK(string? server_env_id, string? language, string? channelid) =>
        MovrinIMSDKUtil.InitIMSDKUtil(server_env_id, language, channelid);

    public static void SetUserInfo(long uid, string? session_id, string? cur_server_id) =>
        MovrinIMSDKUtil.SetUserInfo(uid, session_id, cur_server_id);

    public static void StartChat(uint type, string? json) => MovrinIMSDKUtil.StartChat(type, json);
    public static void CloseChat() => MovrinIMSDKUtil.CloseChat();
    public static void ShareMsg(string? json) => MovrinIMSDKUtil.ShareMsg(json);
    public static void SetIMViewVersion(string? version) => MovrinIMSDKUtil.SetImViewVersion(version);
    public static void ExecuteAction(int type, string? json, string? ext, int len) => MovrinIMSDKUtil.ExecuteAction(type, json, ext, len);

    public static void GetChatMessageList(
        int callbackId, int targetId, int chatType, int startIndex, int pageSize, int ownerType, int contentType) =>
        MovrinIMSDKUtil.GetChatMessageList(callbackId, targetId, chatType, startIndex, pageSize, ownerType, contentType);

    /// <summary>Reports an event to the attribution service, with the token that this build has for it.</summary>
    static void Report(string name, string args)
    {
        var token = ServiceSettings.Current.EventTokens.GetValueOrDefault(name);
        ReportUA(name, token, args);
    }

    /// <summary>Splits a text into a list, including empty parts. Returns null for an empty text.</summary>
    static string[]? Split(string? text, char separator) => string.IsNullOrEmpty(text) ? null : text.Split(separator);
}
