using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>Connects the game with the platform's native library, which handles accounts, customer service and event reports.</summary>
/// <remarks>Login tokens and the tokens of attribution events are credentials and must not be logged.</remarks>
public static class MovrinSDKUtil
{
    /// <summary>Beginning of the log entries about accounts.</summary>
    const string Mark = "InitMovrinSDK---------------------------";

    /// <summary>Beginning of the log entries about services.</summary>
    const string ServiceMark = "InitMovrinSDK----------------------";

    /// <summary>Number of unread messages from the customer service.</summary>
    static int unreadMsgCount;

    static bool isStarted;

    static MovrinSDKUtil() => App.RunEnded += Reset;

    static LuaMgr? Scripts => LuaMgr.Running;

    /// <summary>
    /// Subscribes to the events of the platform's library and starts it. Further calls do nothing, because each event would be handled
    /// several times.
    /// </summary>
    public static void InitMovrinSDK()
    {
        if (isStarted) return;
        isStarted = true;
        DebugUtil.LogI(Mark);
        OVKSDK.OnOVKLoginCompleted += OnOVKLoginResult;
        OVKSDK.OnOVKSwitchCompleted += OnOVKSwitchResult;
        OVKSDK.OnOVKBindCompleted += OnOVKBindResult;
        OVKSDK.OnOVKGoogleAidRequested += OnOVKGoogleAidResult;
        OVKSDK.OnOVKCSUnreadMsgReceived += OnOVKCSUnreadMsgResult;
        OVKSDK.OnOVKUserConfirm += OnServicesConfirmResult;
        DebugUtil.LogI(Mark + "Start");
        OVKSDK.OVKStart();
        IEventLog.Current = new PlatformEventLog();
        DebugUtil.LogI(Mark + "End");
    }

    /// <summary>Unsubscribes from the events of the platform's library, so that the next run can start it again.</summary>
    static void Reset()
    {
        OVKSDK.OnOVKLoginCompleted -= OnOVKLoginResult;
        OVKSDK.OnOVKSwitchCompleted -= OnOVKSwitchResult;
        OVKSDK.OnOVKBindCompleted -= OnOVKBindResult;
        OVKSDK.OnOVKGoogleAidRequested -= OnOVKGoogleAidResult;
        OVKSDK.OnOVKCSUnreadMsgReceived -= OnOVKCSUnreadMsgResult;
        OVKSDK.OnOVKUserConfirm -= OnServicesConfirmResult;
        isStarted = false;
    }

    /// <summary>True in a desktop build, where the game's own login panel asks for the account instead of the platform's library.</summary>
    public static bool IsPC() => !ServiceSettings.Current.DeviceBuild;

    /// <summary>Starts the login through the platform's library. The result arrives in <see cref="OnOVKLoginResult"/>.</summary>
    public static void StartLogin()
    {
        DebugUtil.LogI(Mark + "Login");
        OVKSDK.OVKLogin();
        DebugUtil.LogI(Mark + "Login end");
    }

    /// <summary>Lets the player change the account, or link the guest account to a permanent one.</summary>
    public static void SwitchOrBindAccount() => CallWithLog(nameof(SwitchOrBindAccount), OVKSDK.OVKSwitchOrBind);

    /// <summary>Shows the terms of service for reading only.</summary>
    public static void OvkStartTermsV2ViewOk() => OVKSDK.OVKStartTermsV2ViewOk();

    /// <summary>Shows the terms of service, which the player has to accept or decline.</summary>
    public static void OvkStartTermsV2ViewConfirm() => OVKSDK.OVKStartTermsV2ViewConfirm();

    /// <summary>Stores the id and the login token of the account with which the player is logged in.</summary>
    public static void SetAppUidAndAddToken(string? appUid, string? appToken)
    {
        if (MainLoop.Instance is not { } main) return;
        main.appUid = appUid ?? "";
        main.appToken = appToken ?? "";
    }

    public static string GetGameId() => OVKSDK.OVKGetGameId() ?? "";
    public static string GetPackName() => OVKSDK.OVKGetPackageName() ?? "";
    public static string GetChannelId() => OVKSDK.OVKGetChannelId() ?? "";

    /// <summary>Returns the token that addresses push messages to this device. It is a credential and must not be logged.</summary>
    public static string GetFirebaseToken() => OVKSDK.OVKGetToken() ?? "";
    public static string GetIDFA() => OVKSDK.OVKGetIdfa() ?? "";
    public static string GetAndroidId() => OVKSDK.OVKGetAndroidId() ?? "";
    public static string GetDeviceId() => GetAndroidId();
    public static string GetOsType() => OVKSDK.OVKGetOSType() ?? "";
    public static string GetOsVersion() => OVKSDK.OVKGetOSVersion() ?? "";
    public static string GetAppVersion() => OVKSDK.OVKGetAppVersion() ?? "";
    public static string GetDeviceModel() => OVKSDK.OVKGetDeviceModel() ?? "";

    /// <summary>Returns the application's id. Unlike the other ids, it is null instead of empty when the platform has none.</summary>
    public static string? GetAppId() => OVKSDK.OVKGetAppId();

    /// <summary>Requests the player's advertising id. The scripts receive it as soon as it is known.</summary>
    public static void StartGetGoogleAid() => OVKSDK.OVKGetGoogleAid();

    public static void StartVisitWeb(string? url)
    {
        if (!string.IsNullOrEmpty(url)) OVKSDK.OVKVisitWeb(url);
    }

    public static void ShowCustomerServiceFAQ(IReadOnlyDictionary<string, string>? attrs, IReadOnlyList<string>? tags) =>
        CallWithLog(nameof(ShowCustomerServiceFAQ), () => OVKSDK.OVKCustomerServiceFAQ(attrs, tags));

    public static void ShowCustomerServiceConversation(IReadOnlyDictionary<string, string>? attrs, IReadOnlyList<string>? tags) =>
        CallWithLog(nameof(ShowCustomerServiceConversation), () => OVKSDK.OVKCustomerServiceConversation(attrs, tags));

    public static void ShowService() => CallWithLog(nameof(ShowService), static () => { });

    public static int GetUnreadMsgCount() => unreadMsgCount;
    public static void ClearUnreadMsgCount() => unreadMsgCount = 0;

    /// <summary>Reports an event to the attribution service.</summary>
    public static void ReportUA(string name, string? token, IReadOnlyList<string>? args)
    {
        DebugUtil.LogI($"{ServiceMark}ReportUA start name={name}");
        DebugUtil.LogI($"MovrinSDK----------------------ReportUA name={name}");
        OVKSDK.OVKReport(name, token, args);
        DebugUtil.LogI($"{ServiceMark}ReportUA end");
    }

    public static void LogReport(string name, IReadOnlyList<string>? args) => OVKSDK.OVKReportToMovrin(name, args);
    public static void OVKReportToMovrin(string name, IReadOnlyList<string>? args) => OVKSDK.OVKReportToMovrin(name, args);

    /// <summary>Called when a login has succeeded or failed. After a failure, the main loop repeats the login.</summary>
    internal static void OnOVKLoginResult(OVKError error, OVKLoginTypeModel loginType, string? appUid, string? appToken)
    {
        DebugUtil.LogI(Mark + "OnOVKLoginResult");
        if (error.IsSuccess)
        {
            SetAppUidAndAddToken(appUid, appToken);
            LuaAssistantMovrinSDKUtil.ReportUAOVKSDKLoginSuc(appUid ?? "", appToken ?? "");
            return;
        }
        DebugUtil.LogI($"Login Failed, error message = {error.msg}");
        if (MainLoop.Instance is { } main) main.needSdkRelogin = true;
    }

    /// <summary>Called when the player has changed to another account, or when this has failed. Notifies the scripts.</summary>
    internal static void OnOVKSwitchResult(OVKError error, OVKLoginTypeModel loginType, string? appUid, string? appToken)
    {
        DebugUtil.LogI($"Switch error info, success = {error.success}, code = {error.code}, msg = {error.msg}");
        if (error.IsSuccess)
        {
            DebugUtil.LogI($"Switch succeed, login type = ({loginType.loginTypeValue}, {loginType.authTypeValue}), app uid = {appUid}");
            SetAppUidAndAddToken(appUid, appToken);
            Scripts?.CallEntryScript("OnOVKSwitchSuccess", appUid, appToken);
            return;
        }
        DebugUtil.LogI($"Switch Failed, error message = {error.msg}");
        Scripts?.CallEntryScript("OnOVKSwitchFailed");
    }

    /// <summary>Called when the guest account was linked to a permanent one, or when this has failed. Notifies the scripts.</summary>
    internal static void OnOVKBindResult(OVKError error, OVKLoginTypeModel loginType, string? appUid, string? appToken)
    {
        DebugUtil.LogI($"Bind error info, success = {error.success}, code = {error.code}, msg = {error.msg}");
        if (error.IsSuccess)
        {
            DebugUtil.LogI($"bind succeed, login type = ({loginType.loginTypeValue}, {loginType.authTypeValue}), app uid = {appUid}");
            SetAppUidAndAddToken(appUid, appToken);
            Scripts?.CallEntryScript("OnOVKBindSuccess", appUid, appToken, loginType.loginTypeValue.ToString());
            return;
        }
        DebugUtil.LogI($"Bind Failed, error message = {error.msg}");
        Scripts?.CallEntryScript("OnOVKBindFailed");
    }

    internal static void OnOVKGoogleAidResult(string? googleAid) => Scripts?.CallEntryScript("OnGetGoogleAid", googleAid ?? "");

    /// <summary>Called when the number of unread messages from the customer service has changed.</summary>
    internal static void OnOVKCSUnreadMsgResult(int msgCount)
    {
        unreadMsgCount = msgCount;
        Scripts?.CallEntryScript("OnGetUnreadMsg", msgCount);
    }

    internal static void OnServicesConfirmResult(OVKError error) => MainLoop.Instance?.OnServicesConfirmResult(error.IsSuccess);

    /// <summary>Runs an action and logs its start and its end.</summary>
    static void CallWithLog(string name, Action call)
    {
        DebugUtil.LogI($"{ServiceMark}{name} start");
        call();
        DebugUtil.LogI($"{ServiceMark}{name} end");
    }
}
