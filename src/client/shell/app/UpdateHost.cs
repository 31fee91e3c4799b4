using Trelm.Content;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>Reports how the content update goes, and installs the scripts' hot fix.</summary>
sealed class UpdateHost : IUpdateHost
{
    public void ReportUAFinishBackdoor() => LuaAssistantMovrinSDKUtil.ReportUAFinishBackdoor();
    public void ReportUAStartDownloadPatch() => LuaAssistantMovrinSDKUtil.ReportUAStartDownloadPatch();
    public void ReportUAFinishApplyPatch() => LuaAssistantMovrinSDKUtil.ReportUAFinishApplyPatch();
    public void InstallLuaHotfix(string chunk) => LuaMgr.Running?.InstallHotfix(chunk);
}
