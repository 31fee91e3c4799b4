namespace Trelm.Shell;

/// <summary>The scripts' way to accounts, services and chat.</summary>
public static class LuaAssistantMovrinSDKUtil
{
    public static void ReportUAFinishBackdoor() { }
    public static void ReportUAStartDownloadPatch() { }
    public static void ReportUAFinishApplyPatch() { }
}
