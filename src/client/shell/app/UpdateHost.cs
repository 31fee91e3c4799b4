using Trelm.Content;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>Connects the content update with the rest of the client: reports its progress and installs the scripts' hot fix.</summary>
sealed class UpdateHost : IUpdateHost
{
    public void ReportUAFinishBackdoor() => LuaAssistantMovrinSDKUtil.ReportUAFinishBackdoor();
    public void ReportUAStartDownloadPatch() => LuaAssistantMovrinSDKUtil.ReportUAStartDownloadPatch();
    public void ReportUAFinishApplyPatch() => LuaAssistantMovrinSDKUtil.ReportUAFinishApplyPatch();
    public void InstallLuaHotfix(string chunk) => LuaMgr.Running?.InstallHotfix(chunk);
}
