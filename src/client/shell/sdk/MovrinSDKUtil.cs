namespace Trelm.Shell;

/// <summary>Accounts and services of the platform.</summary>
public static class MovrinSDKUtil
{
    public static void InitMovrinSDK() { }
    public static bool IsPC() => true;
    public static void StartLogin() { }
    public static void OvkStartTermsV2ViewConfirm() { }
    public static string? GetAppId() => "";
    public static int GetUnreadMsgCount() => 0;
    public static void ClearUnreadMsgCount() { }

    public static void SetAppUidAndAddToken(string appUid, string appToken)
    {
        if (MainLoop.Instance is { } main) (main.appUid, main.appToken) = (appUid, appToken);
    }
}
