namespace Trelm.Shell;

/// <summary>The scripts' way to accounts, services and chat.</summary>
public static class LuaAssistantMovrinSDKUtil
{
    public static string? GetAppId() => MovrinSDKUtil.GetAppId();
    public static void ShowCustomerServiceFAQ(string? inAttrs, string? inTags) { }
    public static void ReportUAFinishBackdoor() { }
    public static void ReportUAStartDownloadPatch() { }
    public static void ReportUAFinishApplyPatch() { }
}
